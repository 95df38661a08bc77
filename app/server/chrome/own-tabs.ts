// The browser client takes charge of every tab that it is shown: it answers their dialogs, and waits for ever
// on one that a dialog holds. The Chrome may be the user's own, so the client is shown only the tabs it opens.
import { once } from 'node:events';
import type { ConnectOverCDPTransport } from 'playwright-core';
import WebSocket from 'ws';
import { asFields, type Fields } from '../../common/fields.ts';

class OwnTabs implements ConnectOverCDPTransport {
  onmessage?: (message: object) => void;
  onclose?: (reason?: string) => void;
  private readonly socket: WebSocket;
  /** The client's requests for a new tab that Chrome has not answered yet. */
  private readonly opening = new Set<unknown>();
  /** Those answers wait here until the tab is attached, under the id of our request for that. */
  private readonly held = new Map<unknown, Fields>();
  /** Far above the client's own ids. */
  private lastId = 2 ** 30;

  constructor(socket: WebSocket) {
    this.socket = socket;
    socket.on('message', data => this.receive(JSON.parse(String(data))));
    socket.on('error', () => {}); // the close follows
    socket.on('close', () => this.onclose?.());
  }

  send(message: object): void {
    const { id, method, sessionId } = message as Fields;
    if (method === 'Target.createTarget') this.opening.add(id);
    const wantsEveryTab = method === 'Target.setAutoAttach' && !sessionId;
    const params = { autoAttach: false, waitForDebuggerOnStart: false, flatten: true };
    this.socket.send(JSON.stringify(wantsEveryTab ? { ...message, params } : message));
  }

  close(): void {
    this.socket.terminate();
  }

  private receive(message: Fields): void {
    const { id, result } = message;
    if (this.opening.delete(id) && result) {
      this.held.set(++this.lastId, message);
      const params = { targetId: asFields(result)['targetId'], flatten: true };
      this.send({ id: this.lastId, method: 'Target.attachToTarget', params });
      return;
    }
    const passed = this.held.get(id) ?? message;
    this.held.delete(id);
    // One message a turn: the client reacts to an answer before it meets the events that follow it.
    setImmediate(() => this.onmessage?.(passed));
  }
}

async function socketAddress(endpoint: string, signal: AbortSignal): Promise<string> {
  if (/^wss?:/i.test(endpoint)) return endpoint;
  const answer = await fetch(`${endpoint.replace(/\/$/, '')}/json/version`, { signal });
  return String(asFields(await answer.json())['webSocketDebuggerUrl']);
}

export async function connectToOwnTabs(endpoint: string, limitMs: number): Promise<ConnectOverCDPTransport> {
  const address = await socketAddress(endpoint, AbortSignal.timeout(limitMs));
  const socket = new WebSocket(address, { perMessageDeflate: false, handshakeTimeout: limitMs });
  await once(socket, 'open');
  return new OwnTabs(socket);
}
