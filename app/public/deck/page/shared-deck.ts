// The scripts of a deck page share one model: the one that deck-core.js has put on the page.
if (!globalThis.Deck) throw new Error('The deck core is not loaded on this page');

export const Deck = globalThis.Deck;
