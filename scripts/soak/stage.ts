// Everything that a show needs, with stand-ins only for TikTok's site, the cloud and OBS.
import { chmodSync, existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Browser, Page } from 'playwright-core';
import { io, type Socket } from 'socket.io-client';
import type { PageHandlers, ServerHandlers } from '../../app/types/channel.ts';
import type { DonateState } from '../../app/types/donations.ts';
import type { ReaderStatusName } from '../../app/types/live.ts';
import type { LibraryVideo, OverlayChannel, SoundFile } from '../../app/types/rows.ts';
import { PASSWORD, STREAMER } from '../../tests/stand-ins/cloud/accounts.ts';
import { FakeCloud } from '../../tests/stand-ins/cloud/index.ts';
import { type LiveRoom, startLiveRoom } from '../../tests/stand-ins/live-room.ts';
import { FakeObs } from '../../tests/stand-ins/obs.ts';
import { GIFTS } from '../../tests/stand-ins/webcast-frames.ts';
import { launchObsBrowser } from '../../tests/support/browser.ts';
import { makeClip } from '../../tests/support/clips.ts';
import { OBS_PAGES, switchEverythingOn } from '../../tests/support/every-feature.ts';
import { freePort } from '../../tests/support/ports.ts';
import { callerOf, formOf, surely } from '../../tests/support/requests.ts';
import { sightingsOf } from '../../tests/support/sightings.ts';
import { toneWav } from '../../tests/support/tone.ts';
import { until } from '../../tests/support/until.ts';
import { watchedPage } from '../../tests/support/watched-page.ts';
import { Child } from '../bench/child.ts';
import type { Velmora } from '../bench/velmora.ts';
import { LIKE_MILESTONES } from './gift-book.ts';

const CONNECT_LIMIT_MS = 90_000;

/** Whatever a page shows only for a while. */
const EFFECTS = [
  '#player[src]',
  '.vp-hop.hien',
  '#vq-san:not([hidden])',
  '#hu-thong-bao.hien',
  '#effect:not([hidden])',
  '#san-khau > *',
  '.lantern',
];

/** A program for CHROME_PATH that also leaves its process id, so that Chrome can be killed. */
function chromeWithPid(room: LiveRoom, folder: string): { path: string; pidFile: string } {
  // The shell writes its own process id and then exec puts Chrome in its place under the same id,
  // so the file names Chrome itself and not a wrapper. Each launch overwrites it, which keeps the
  // id that of the latest Chrome.
  const [path, pidFile] = [join(folder, 'chrome'), join(folder, 'chrome.pid')];
  writeFileSync(path, `#!/bin/sh\necho $$ > "${pidFile}"\nexec "${room.chromePath}" "$@"\n`);
  chmodSync(path, 0o755);
  return { path, pidFile };
}

export class Stage {
  readonly room: LiveRoom;
  readonly cloud: FakeCloud;
  readonly server: Child<Velmora>;
  /** What the server tells its pages. */
  readonly channel: Socket<ServerHandlers, PageHandlers>;
  obs: FakeObs;
  readonly overlays: { channelId: number; page: Page }[] = [];
  /** The errors that pages have logged and the files that they have missed. */
  readonly pageFaults: string[] = [];
  /**
   * One list for each donations page, handed over before the page loads and filled as cards come
   * up.
   */
  private readonly sightings: string[][] = [];
  readonly call;
  /** OBS's. */
  readonly browser: Browser;
  /**
   * Pages of both machines, all searched for effects that are left standing.
   */
  private readonly pages: Page[] = [];
  private readonly pidFile: string;
  /** Another machine of the streamer, whose overlay waits for the same donations. */
  private readonly second: Child<Velmora>;
  /**
   * The last status heard. It keeps its value while the channel is cut, so it says nothing by
   * itself about a server that is gone.
   */
  private readerStatus: ReaderStatusName = 'idle';
  private isObsLinked = false;

  private constructor(
    room: LiveRoom,
    cloud: FakeCloud,
    server: Child<Velmora>,
    obs: FakeObs,
    browser: Browser,
    pidFile: string,
    second: Child<Velmora>,
  ) {
    this.second = second;
    this.room = room;
    this.cloud = cloud;
    this.server = server;
    // Made once for the whole run, so the server has to come back at the same address after a kill
    // or restart.
    this.call = surely(callerOf(server.url));
    this.obs = obs;
    this.browser = browser;
    this.pidFile = pidFile;
    // Equal delays keep the wait between attempts from growing, so the channel is soon back after
    // a restart.
    this.channel = io(server.url, { reconnectionDelay: 100, reconnectionDelayMax: 100 });
    this.channel.on('connection-status', ({ status }) => {
      this.readerStatus = status;
    });
    this.channel.on('obs-state', ({ noi }) => {
      this.isObsLinked = noi;
    });
  }

  static async open(): Promise<Stage> {
    const room = await startLiveRoom();
    const cloud = await FakeCloud.start();
    // The path of Chrome stays empty at first, because the script goes into the server's folder,
    // which is known only once the child exists. It is filled in below, before ready() is awaited.
    const environment = { CLOUD_URL: cloud.url, CHROME_PATH: '', CDP_PORT: String(await freePort()) };
    const server = await Child.of<Velmora>('velmora.ts', environment);
    const { path, pidFile } = chromeWithPid(room, server.root);
    environment.CHROME_PATH = path;
    await server.ready();
    const second = await Child.start<Velmora>('velmora.ts', { CLOUD_URL: cloud.url });
    const obs = await FakeObs.start();
    const stage = new Stage(room, cloud, server, obs, await launchObsBrowser(), pidFile, second);
    await stage.setUp();
    return stage;
  }

  /**
   * Both are needed: after the server has died, the status alone would still say "connected".
   */
  get isReading(): boolean {
    return this.channel.connected && this.readerStatus === 'connected';
  }

  /** The message of each donation card that has come up, on either machine. */
  get donationCards(): string[] {
    return this.sightings.flat();
  }

  async isReadingAgain(): Promise<void> {
    // The room must have a watcher too, so the server's word alone, which may be out of date,
    // isn't enough.
    await until(() => this.isReading && this.room.watchers > 0, CONNECT_LIMIT_MS);
  }

  async isObsBack(): Promise<void> {
    await until(() => this.isObsLinked, CONNECT_LIMIT_MS);
  }

  async isCloudBack(): Promise<void> {
    // The server's donation state carries an error while it can't reach the cloud, so an empty one
    // is the sign that it is back.
    await until(async () => !(await this.call<DonateState>('GET /api/donate')).error, CONNECT_LIMIT_MS);
  }

  /** The effects that stand on a page now. */
  async effectsOnAir(): Promise<string[]> {
    // Looks at each page for each selector at once. A hit gives a line such as ".lantern on" and
    // the page's address; an empty list means that nothing shows.
    const looks = this.pages.flatMap(page =>
      EFFECTS.map(async effect =>
        (await page.locator(effect).count()) ? [`${effect} on ${page.url()}`] : [],
      ),
    );
    return (await Promise.all(looks)).flat();
  }

  /** As the streamer does it after a start. */
  async connect(): Promise<void> {
    // A refused first attempt isn't the end, so its error is dropped and the wait below decides.
    await this.call('POST /api/connection/connect', { username: 'soak' }).catch(() => {}); // it retries by itself
    await this.isReadingAgain();
  }

  killChrome(): void {
    // Before Chrome's first launch there is no file, and nothing is done.
    if (existsSync(this.pidFile)) process.kill(Number(readFileSync(this.pidFile, 'utf8')), 'SIGKILL');
  }

  async close(): Promise<void> {
    this.channel.disconnect();
    await this.browser.close();
    await this.server.kill();
    this.killChrome();
    await Promise.all([this.server.stop(), this.second.stop()]);
    await this.obs.stop();
    await this.room.stop();
    await this.cloud.stop();
  }

  private async openPage(path: string, { url } = this.server): Promise<Page> {
    const page = await watchedPage(this.browser, this.pageFaults);
    // Watching has to begin before the page loads, or a card that comes up at once would be
    // missed.
    if (path === OBS_PAGES.donations)
      this.sightings.push(await sightingsOf(page, '#effect:not([hidden]) #donor-message'));
    this.pages.push(page);
    await page.goto(url + path);
    return page;
  }

  private async setUp(): Promise<void> {
    const path = makeClip(join(this.server.root, 'clip.webm'), { seconds: 0.5, width: 180, height: 320 });
    const video = new File([readFileSync(path)], 'a.webm', { type: 'video/webm' });
    const sound = new File([toneWav(1)], 'a.wav', { type: 'audio/wav' });
    const { id: clip } = await this.call<LibraryVideo>('POST /api/videos', formOf({ video }));
    const { id: tone } = await this.call<SoundFile>('POST /api/sounds/tep', formOf({ sound }));
    const second = await this.call<OverlayChannel>('POST /api/channels', { name: 'Hai', kind: 'effect' });
    // Galaxy plays on channel 1 and Rose on the second channel, so both overlays get clips, while
    // follows and shares exercise OBS and sound.
    const rules = [
      { event_type: 'gift', event_value: 'Galaxy', hanh_dong: 'video', video_id: clip, channel_id: 1 },
      {
        event_type: 'gift',
        event_value: 'Rose',
        hanh_dong: 'video',
        video_id: clip,
        channel_id: second.id,
        repeat_combo: 1,
      },
      { event_type: 'follow', hanh_dong: 'obs_canh', obs_canh: 'Game', obs_giay: 1 },
      { event_type: 'share', hanh_dong: 'am_thanh', sound_id: tone },
    ];
    for (const rule of rules) await this.call('POST /api/triggers', rule);
    for (const likes of LIKE_MILESTONES) await this.addMilestone(likes, second.id);
    await this.call('PUT /api/obs', { url: this.obs.url, bat: true });
    await switchEverythingOn(callerOf(this.server.url));
    const o = [GIFTS.rose, GIFTS.galaxy].map(({ id, name }) => ({ id: name, giftId: String(id), ten: name }));
    await this.call('POST /api/lop-phu/config', { danhSach: [{ id: 'ds1', cot: 2, hang: 1, o }] });
    // Kept with their channel ids, by which the reload fault knows whose clip has begun.
    for (const channelId of [1, second.id])
      this.overlays.push({ channelId, page: await this.openPage(`/overlay/${channelId}`) });
    // The effects overlay is open from the loop above; a second copy would play its clips twice.
    const { effects: _openAlready, ...others } = OBS_PAGES;
    for (const path of ['/loa-may/', ...Object.values(others)]) await this.openPage(path);
    const callSecond = surely(callerOf(this.second.url));
    // The second machine signs in to the same cloud and turns donations on, so that both compete
    // for each donation and a card shown on both is found.
    await callSecond('POST /api/cloud/login', { username: STREAMER, password: PASSWORD });
    await callSecond('POST /api/donate/controls', { enabled: true });
    await this.openPage(OBS_PAGES.donations, this.second);
  }

  private async addMilestone(likes: number, channelId: number): Promise<void> {
    const path = join(this.server.root, `${likes}.webm`);
    // Heights run 322, 324, 326, 328, 330, so no two milestones share a clip, nor does one match
    // the gifts' clip of 320.
    makeClip(path, { seconds: 0.5, width: 180, height: 322 + 2 * LIKE_MILESTONES.indexOf(likes) });
    // The name must begin with the number of likes: the gift book reads "5000.webm" back as 5000
    // to find the milestone that played.
    const video = new File([readFileSync(path)], `${likes}.webm`, { type: 'video/webm' });
    const { id } = await this.call<LibraryVideo>('POST /api/videos', formOf({ video }));
    const action = { hanh_dong: 'video', video_id: id, channel_id: channelId };
    await this.call('POST /api/triggers', { event_type: 'like', event_value: String(likes), ...action });
  }
}
