/*
 * Types the plain JavaScript of pass-signals.mjs for the TypeScript scripts that import it.
 */
import type { ChildProcess } from 'node:child_process';

export function passSignals(child: ChildProcess): void;
