// The second import of a recipe that moves.
export * from './film.ts';
export * from './layers.ts';
export * from './light.ts';
export * from './moves.ts';
export * from './scene.ts';
export * from './svga.ts';
