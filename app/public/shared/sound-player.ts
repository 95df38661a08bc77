// Plays every sound that the server sends to a page, on the speaker page and on the overlays alike.
import type { SoundOnPage } from '../../types/playback.ts';
import { type Channel, report } from './lib/channel.ts';
import { PlayingSound } from './lib/media/playing-sound.ts';
import { isUnreadable } from './lib/media/unreadable-sound.ts';

export function taoBoPhatTieng(socket: Channel): { tatHet: () => void; dangKeu: () => SoundOnPage[] } {
  let masterVolume = 100;
  /** By play serial: a tile pressed twice sounds twice. */
  const tiengDangKeu = new Map<number, PlayingSound & { slotId: number }>();

  // Takes the entry out before stopping the sound, because onFinish treats a missing entry as
  // already dealt with. A serial that is not playing is ignored.
  function boTieng(playId: number, fadeMs: number): void {
    const sound = tiengDangKeu.get(playId);
    tiengDangKeu.delete(playId);
    sound?.stop(fadeMs);
  }

  function tatHet(): void {
    // A Map allows the current entry to be deleted while it is walked. Each sound fades by its own
    // fadeOutMs here, not by a time from the server.
    for (const [playId, sound] of tiengDangKeu) boTieng(playId, sound.fadeOutMs);
  }

  socket.on('play-sound', message => {
    const { playId, slotId, soundUrl } = message;
    if (!soundUrl || !playId) return;
    boTieng(playId, 0); // one from before a restart of the server, which counts anew
    const cue = { ...message, waits: message.waitsOn.includes(socket.id ?? '') };
    const playing = new PlayingSound(cue, {
      // A function rather than a number, so a sound already playing can read the present level: a
      // master volume of 80 gives 0.8.
      masterLevel: () => masterVolume / 100,
      onLength: duration => report(socket, 'sound-duration', { slotId, duration, playId }),
      onFinish: async isFailure => {
        // A sound that was stopped from outside has left the map, and its end is not reported.
        if (!tiengDangKeu.has(playId)) return;
        const { error } = playing;
        boTieng(playId, 0);
        report(socket, 'sound-ended', { slotId, playId, ...(isFailure && { isFailure }) });
        // The end is reported first, so this slower check does not delay it; an unreadable file
        // then gets a second message, for its slot.
        if (error && (await isUnreadable(soundUrl, error.code))) report(socket, 'sound-loi', { slotId });
      },
    });
    // Adds slotId to the player object itself, so the entry keeps its methods and live state.
    tiengDangKeu.set(playId, Object.assign(playing, { slotId }));
  });
  // A missing or non-numeric fadeMs counts as 0; "300" counts as 300.
  socket.on('stop-sound', ({ playId, fadeMs }) => boTieng(playId, Number(fadeMs) || 0));
  socket.on('pause-sound', ({ playId, fadeMs }) => tiengDangKeu.get(playId)?.pause(Number(fadeMs) || 0));
  socket.on('resume-sound', ({ playId, fadeMs }) => tiengDangKeu.get(playId)?.resume(Number(fadeMs) || 0));
  socket.on('stop-all-sounds', tatHet);
  socket.on('master-volume', ({ volume }) => {
    // Anything but a finite number is dropped, a numeric string included, and the last volume
    // stays.
    if (!Number.isFinite(volume)) return;
    masterVolume = volume;
    for (const sound of tiengDangKeu.values()) sound.applyVolume();
  });

  // Read afresh at each call, as plain objects; paused sounds are listed too, since pausing does
  // not remove the entry.
  const dangKeu = () =>
    [...tiengDangKeu].map(([playId, { slotId, paused, secondsLeft }]) => ({
      slotId,
      playId,
      paused,
      secondsLeft,
    }));

  return { tatHet, dangKeu };
}

globalThis.taoBoPhatTieng = taoBoPhatTieng;
