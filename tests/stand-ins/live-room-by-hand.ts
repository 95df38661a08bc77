// npm run live-room: a LIVE room to try things with. Commands come from the keyboard, one a line, or over
// HTTP: curl -k https://127.0.0.1:8443/room -d 'gift Rose 5'
import { createInterface } from 'node:readline';
import { type LiveRoom, startLiveRoom } from './live-room.ts';
import {
  chat,
  follow,
  GIFTS,
  type Gift,
  like,
  member,
  newSuperFan,
  share,
  type Viewer,
} from './webcast-frames.ts';

const PORT = 8443;

const HELP = `
  live | end               the LIVE starts or ends
  drop                     the room's socket breaks, the LIVE goes on
  refuse | expire | allow  TikTok turns the browser away (403), sends it to the login page, lets it in
  login                    the login page completes
  gift NAME [COUNT]        ${Object.values(GIFTS)
    .map(({ name }) => name)
    .join(', ')}
  like [COUNT], follow, share, enter, superfan, comment TEXT
  as NAME COMMAND …        the same from another viewer: as minh gift Rose 5
`;

/**
 * The running total of all viewers together, sent along with each batch of likes.
 */
let likes = 0;

/**
 * The ID is computed from the letters alone, so a name stays the same viewer after a restart:
 * "Lan" gives 284690. BigInt keeps long names exact, and the remainder limits the ID to 18 digits.
 */
function viewerNamed(name: string): Viewer {
  const id =
    [...name].reduce((sum, letter) => sum * 31n + BigInt(letter.codePointAt(0) ?? 0), 7n) % 10n ** 18n;
  return { id: String(id), nickname: name, displayId: `${name.toLowerCase()}.test` };
}

function sendGift(room: LiveRoom, from: Viewer, words: string[]): string {
  // "Rose 5" sends five; "Rose" alone ends in no number and sends one.
  const count = Number(words.at(-1)) || 1;
  const name = words
    .filter(word => !Number(word))
    .join(' ')
    .toLowerCase();
  const kind = Object.values<Gift>(GIFTS).find(each => each.name?.toLowerCase() === name);
  if (!kind) return `No gift "${name}"`;
  room.sendGift(kind, count, from);
  return `${from.nickname}: ${kind.name} ×${count}`;
}

function sendLikes(room: LiveRoom, from: Viewer, count: number): void {
  // Added before sending, so that the total already includes this batch.
  likes += count;
  room.send(like(from, count, likes));
}

/** Carries out one line and says what happened. */
function run(room: LiveRoom, line: string, from = viewerNamed('Lan')): string {
  // An empty line gives an empty command and so falls through to the help text.
  const [command = '', ...words] = line.trim().split(/\s+/);
  switch (command) {
    case 'as':
      // The rest runs as a line of its own: "as minh gift Rose 5" becomes "gift Rose 5" from minh.
      return run(room, words.slice(1).join(' '), viewerNamed(words[0] ?? 'Lan'));
    case 'gift':
      return sendGift(room, from, words);
    case 'like':
      sendLikes(room, from, Number(words[0]) || 15);
      break;
    case 'follow':
      room.send(follow(from));
      break;
    case 'share':
      room.send(share(from));
      break;
    case 'enter':
      room.send(member(from));
      break;
    case 'superfan':
      room.send(newSuperFan(from));
      break;
    case 'comment':
      room.send(chat(from, words.join(' ')));
      break;
    case 'live':
      // Only sets the flag, which a page reads when it enters the room; a page that is already
      // open hears nothing of it.
      room.isLive = true;
      break;
    case 'end':
      room.endLive();
      break;
    case 'drop':
      room.dropSocket();
      break;
    case 'refuse':
      room.refusesEntry = true;
      break;
    case 'expire':
      room.loginExpired = true;
      break;
    case 'allow':
      // Lifts both kinds of refusal, whichever was set.
      room.refusesEntry = room.loginExpired = false;
      break;
    case 'login':
      // The waiting login page keeps asking and gets its cookie at the next try. No command takes
      // this back, so later logins pass as well.
      room.acceptsLogin = true;
      break;
    default:
      return HELP;
  }
  return `${command}: done, ${room.watchers} watching`;
}

const room = await startLiveRoom({ port: PORT });
// Posted lines and typed ones go through the same `run`, and so share the room and the count of
// likes.
room.onCommand = line => run(room, line);
console.log(`A LIVE room on port ${PORT}. Start the server with it, and connect to any user name:`);
console.log(`  CHROME_PATH=${room.chromePath} npm start\n${HELP}`);
const keyboard = createInterface({ input: process.stdin });
keyboard.on('line', line => console.log(run(room, line)));
// A handler for SIGINT replaces the default ending, so the process must exit by itself, after
// `stop` has removed the temporary folder.
process.on('SIGINT', () => void room.stop().then(() => process.exit(0)));
