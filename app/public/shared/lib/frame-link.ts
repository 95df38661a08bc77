// Window messages between a page and a frame in it. A table such as { 'vzl-vp-gioi': { hien: boolean } } names
// the messages of one direction and their fields.

export interface FrameLink<Heard, Sent> {
  /** Does nothing while the other side is not there. */
  post<Name extends keyof Sent & string>(name: Name, fields: Sent[Name]): void;
  /** Gives the way to stop listening. */
  on<Name extends keyof Heard & string>(name: Name, hear: (fields: Heard[Name]) => void): () => void;
}

export interface FrameLinkOptions {
  /** The field that holds a message's name. */
  tag?: 'loai' | 'type';
  /** The other side's origin, when it is not this page's own; null while it is unknown. */
  origin?: () => string | null;
}

/** Hears only what comes from that very window and origin, and sends to nobody else. */
function link<Heard, Sent>(
  peer: () => Window | null,
  { tag = 'loai', origin = () => location.origin }: FrameLinkOptions,
): FrameLink<Heard, Sent> {
  return {
    post(name, fields) {
      const target = origin();
      if (target) peer()?.postMessage({ ...fields, [tag]: name }, target);
    },
    on(name, hear) {
      const listener = (event: MessageEvent) => {
        const isPeer = event.source !== null && event.source === peer() && event.origin === origin();
        if (isPeer && event.data?.[tag] === name) hear(event.data);
      };
      window.addEventListener('message', listener);
      return () => window.removeEventListener('message', listener);
    },
  };
}

/** The embedding page's end. */
export const linkToFrame = <Heard, Sent>(frame: HTMLIFrameElement, options: FrameLinkOptions = {}) =>
  link<Heard, Sent>(() => frame.contentWindow, options);

/** The embedded page's end; a page that stands by itself sends and hears nothing. */
export const linkToParent = <Heard, Sent>(options: FrameLinkOptions = {}) =>
  link<Heard, Sent>(() => (window.parent === window ? null : window.parent), options);
