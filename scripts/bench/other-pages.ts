// The connections of the OBS pages beside the one that plays the clip. As in OBS, they read their messages in
// another process; they draw nothing, which on a machine without a graphics card would drown what is timed.
import { OBS_PAGES } from '../../tests/support/every-feature.ts';
import { answer } from './child.ts';
import { connectTo } from './connection.ts';

const HEARTBEAT_MS = 4000;

const questions = {
  async connect(url: string): Promise<void> {
    const others = Object.keys(OBS_PAGES).filter(name => name !== 'effects');
    for (const name of others) {
      const page = await connectTo(url);
      if (name !== 'donations' && name !== 'temple') continue;
      const feature = name === 'temple' ? 'chua' : 'donate';
      page.emit(`${feature}-register`, { preview: false });
      setInterval(() => page.emit(`${feature}-heartbeat`), HEARTBEAT_MS);
    }
  },
};

export type OtherPages = typeof questions;

answer(questions);
