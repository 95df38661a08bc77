// What a rule does when it fires: a clip, a sound or another OBS scene.
import type { LiveEvent } from '../../types/live.ts';
import type { QueueItem } from '../../types/playback.ts';
import type { EnabledRule } from '../../types/rows.ts';
import type { SwitchOptions } from '../obs/index.ts';
import { kenhPhat } from './channel-choice.ts';
import { MAX_COMBO_REPEAT } from './matching.ts';
import type { PlayQueues } from './play-queues.ts';
import type { PlayableSound, SoundEntries, SoundResult } from './sound-entries.ts';
import type { EngineTools } from './tools.ts';

export type ChuyenCanh = (scene: string, seconds: number, options: SwitchOptions) => Promise<unknown>;

export type RuleSoundResult = SoundResult | { playing: false } | { playing: true; cho: number };

function clipOf(
  rule: EnabledRule,
  { type, value, user, meta, eventId }: LiveEvent,
  force: boolean,
): QueueItem {
  const isGift = type === 'gift';
  return {
    ruleId: rule.id,
    manual: force,
    channelId: rule.channel_id,
    eventId: eventId ?? null,
    videoUrl: `/uploads/${rule.video_filename}`,
    videoName: rule.video_display_name || rule.video_original_name || '',
    volume: rule.volume,
    eventType: type,
    eventValue: value,
    user,
    combo: (isGift && meta.chuoi) || null,
    quaId: (isGift && meta.giftId) || null,
    quaTen: isGift && value !== null ? String(value) || null : null,
    soCombo: Math.max(1, Math.round(Number(meta.repeatCount)) || 1),
  };
}

const soundOf = (rule: EnabledRule): PlayableSound => ({
  id: -rule.id, // tiles use their own, positive ids
  channel_id: null,
  sound_filename: rule.sound_filename,
  volume: rule.volume,
  start_ms: rule.am_tu_ms,
  end_ms: rule.am_den_ms,
  fade_in_ms: rule.am_fade_vao_ms,
  fade_out_ms: rule.am_fade_ra_ms,
  lap: 0,
  loai: 'sfx',
});

export class RuleActions {
  private readonly tools: EngineTools;
  private readonly queues: PlayQueues;
  private readonly sounds: SoundEntries;
  private readonly chuyenCanh: ChuyenCanh;

  constructor(tools: EngineTools, queues: PlayQueues, sounds: SoundEntries, chuyenCanh: ChuyenCanh) {
    this.tools = tools;
    this.queues = queues;
    this.sounds = sounds;
    this.chuyenCanh = chuyenCanh;
  }

  /** Queues a clip where it belongs; without any effect channel there is nowhere to play it. */
  enqueueDefault(item: QueueItem): void {
    const channelId = kenhPhat(item.channelId);
    if (channelId) this.queues.enqueue(channelId, item);
  }

  /** One clip for each of the rules, which are tied or the same. */
  playClips(rules: readonly EnabledRule[], evt: LiveEvent, force: boolean): void {
    const { live } = this.tools;
    for (const rule of rules) this.enqueueDefault(live.mark(clipOf(rule, evt, force), force));
    this.queues.giftTimes.report();
  }

  /** Plays the sound of a rule. Repetitions of a rule that repeats wait for the end of the sound on air. */
  phatAmThanhLuat(rule: EnabledRule, force = false, { lan = 1 } = {}): RuleSoundResult {
    if (this.tools.controls.paused && !force) return { playing: false };
    const sound = soundOf(rule);
    if (!rule.repeat_combo) return this.sounds.playSound(sound);
    const turns = this.tools.live.mark({ sound, force, left: lan }, force);
    const cho = this.sounds.addTurns(turns, MAX_COMBO_REPEAT);
    if (cho !== null) return { playing: true, cho };
    return this.sounds.playSound(sound, { ...turns, left: lan - 1 });
  }

  /** An automatic switch is skipped while paused, not put off. */
  chuyenCanhObs(rule: EnabledRule, force: boolean, { lan = 1, noiTiep = false } = {}): void {
    if (this.tools.controls.paused && !force) return;
    const options = { lan, noiTiep, tran: MAX_COMBO_REPEAT };
    // The show goes on without OBS; its own state tells the streamer that it is away.
    this.chuyenCanh(rule.obs_canh ?? '', rule.obs_giay, options).catch(() => {});
  }
}
