// What the figures are divided by: a server with the same libraries that does nothing but answer.
import { createServer } from 'node:http';
import { DatabaseSync } from 'node:sqlite';
import '@bufbuild/protobuf/wire';
import express from 'express';
import 'multer';
import { Server } from 'socket.io';
import 'ws';
import { answer } from './child.ts';

const PAGE = `<!doctype html><p id="state"></p><script src="/socket.io/socket.io.js"></script>
<script>io().on('state', state => { document.getElementById('state').textContent = state; });</script>`;

const app = express();
const server = createServer(app);
const io = new Server(server);
new DatabaseSync(':memory:').close();
app.get('/overlay', (_req, res) => void res.type('html').send(PAGE));
io.on('connection', socket => socket.emit('state', 'idle'));

let clip: unknown;

const questions = {
  memory: (): number => process.memoryUsage.rss() / 1e6,

  learn(message: unknown): void {
    clip = message;
  },

  /** Answers any frame with the clip that it has learnt. */
  frame(_frame: string): void {
    io.emit('play', clip);
  },
};

export type Bare = typeof questions;

server.listen(Number(process.env['PORT']), '127.0.0.1', () => answer(questions));
