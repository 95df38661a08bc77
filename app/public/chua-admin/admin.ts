// The setup page of the temple of merit: how the game is played on the left, how it looks on the right.
import { startBlocks } from '../shared/lib/guarded.ts';
import { openWhenDrawn } from '../shared/lib/setup-page/page.ts';
import { startGame, startObsAddress } from './cards/game.ts';
import { KarmaCard } from './cards/karma.ts';
import { MeritConfigCard } from './cards/merit-config.ts';
import { startPicture } from './cards/picture.ts';
import { startPromises, startSession } from './cards/promises.ts';
import { startRules } from './cards/rules.ts';
import { startStatus } from './cards/status.ts';
import { startWaitingDonors } from './cards/waiting-donors.ts';
import { DonationState } from './frame/donation-state.ts';
import { TempleState } from './frame/temple-state.ts';
import { startEffects, startVolumes } from './preview/effects.ts';
import { Placement } from './preview/placement.ts';
import { startViews } from './preview/views.ts';

/**
 * One instance for the whole page. The cards save through it and redraw from the state it hands
 * back, so they need no links to each other.
 */
const temple = new TempleState();
/**
 * Shared by the merit settings and the views, and read by its own block below.
 */
const donations = new DonationState();

/**
 * Each block's result comes back under its key. Two are needed further down: what temple.start()
 * returned, and the merit card.
 */
const { temple: firstState, meritConfig } = startBlocks({
  rules: () => startRules(temple),
  game: () => startGame(temple),
  obsAddress: startObsAddress,
  meritConfig: () => new MeritConfigCard(temple, donations),
  picture: () => startPicture(temple),
  karma: () => new KarmaCard(temple),
  session: () => startSession(temple),
  promises: () => startPromises(temple),
  status: () => startStatus(temple),
  waitingDonors: () => startWaitingDonors(temple),
  placement: () => new Placement(temple),
  effects: () => startEffects(temple),
  volumes: () => startVolumes(temple),
  views: () => startViews(donations),
  donations: () => donations.read(),
  // Listed after the cards, which register their state handlers while they are being built.
  temple: () => temple.start(),
});
// Opening the page depends on both the temple's first state and the merit card's first load. The
// optional access covers a merit card that is not there.
openWhenDrawn(firstState, meritConfig?.firstLoad);
