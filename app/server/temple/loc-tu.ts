// Masks profanity in what viewers type, also when it is stretched, spelled out or written with digits.
// Only whole words match.
import { boDau } from '../../common/fold-text.ts';
import { lowerVi } from './text.ts';

const entries = (list: string): string[] => list.trim().split(/,\s*/);

/** Offensive only with exactly these accents: "lớn", "các" and "buổi" are everyday words. */
const CO_DAU = entries(`
  ngu, đần, địt, đụ, đéo, đếch, lồn, cặc, buồi, đĩ, điếm,
  đồ ngu, thằng ngu, con ngu, mất dạy, óc chó, thằng chó, đồ chó, chó đẻ, khốn kiếp, vô học, con đĩ, đụ mẹ,
  đụ má, mẹ mày, chết mẹ, đồ điên, rác rưởi`);

/** Offensive however they are accented. */
const KHONG_DAU = entries(`
  dm, dmm, dcm, dkm, dcmm, vcl, vkl, vl, clm, clgt, cmm, cmnr, occho, ditme, ditmemay, duma, dume, sucvat,
  matday, vailon, cailon,
  fuck, fucking, fucker, shit, bitch, asshole, dick, pussy, cunt, wtf,
  suc vat, dit me, dit ma, dit cu, khon nan`);

const LEET: Record<string, string> = {
  0: 'o',
  1: 'i',
  3: 'e',
  4: 'a',
  5: 's',
  7: 't',
  '@': 'a',
  $: 's',
  '!': 'i',
};

/**
 * The signs "@", "$" and "!" count as part of a word because they may stand for letters.
 */
const TOKEN = /[\p{L}\p{Nd}@$!]+/gu;

/**
 * Digits and signs become letters before runs are shortened, so a mixed run such as "1ii" also
 * shrinks to "i". Only three or more equal characters shrink: "nguuu" becomes "ngu", while the
 * "ss" of "asshole" stays.
 */
const coDau = (word: string): string =>
  lowerVi(word)
    .replace(/./gu, character => LEET[character] ?? character)
    .replace(/(.)\1{2,}/gu, '$1');

/**
 * Entries go through the same folding as the text, or the two could not be equal. Longer phrases
 * come first because `offencesIn` takes the first rule that fits: "đụ" ahead of "đụ mẹ" would
 * leave the second word readable.
 */
const RULES = [
  ...CO_DAU.map(entry => ({ form: 'accented' as const, parts: entry.split(' ').map(coDau) })),
  ...KHONG_DAU.map(entry => ({ form: 'plain' as const, parts: entry.split(' ').map(coDau).map(boDau) })),
].sort((a, b) => b.parts.length - a.parts.length);

interface Span {
  start: number;
  end: number;
}

/** One token, or several that spell a word. */
interface Word extends Span {
  accented: string;
  plain: string;
}

/**
 * The offsets cover the original text, separators included, while the spellings leave the
 * separators out: "n g u" reads "ngu" but spans five characters.
 */
function wordAt(text: string, start: number, end: number): Word {
  const accented = (text.slice(start, end).match(TOKEN) ?? []).map(coDau).join('');
  return { start, end, accented, plain: boDau(accented) };
}

const isLetter = (word: Word | undefined): boolean => word !== undefined && [...word.accented].length === 1;

function joinSpelled(text: string, tokens: Word[]): Word[] {
  const words: Word[] = [];
  for (const [index, token] of tokens.entries()) {
    // Looks at the previous token, not the previous word, which may already have grown: in "v c l"
    // the word is "vc" when "l" arrives.
    const goesOn = isLetter(token) && isLetter(tokens[index - 1]);
    words.push(goesOn ? wordAt(text, words.pop()!.start, token.end) : token);
  }
  return words;
}

const TO_LAST_LETTER = /^.*[\p{L}\p{Nd}@$]/su;
const FIRST_TO_LAST_LETTER = /[\p{L}\p{Nd}@$](.*[\p{L}\p{Nd}@$])?/su;

function narrowed(text: string, words: Word[], core: RegExp): Word[] {
  return words.map(word => {
    const found = core.exec(text.slice(word.start, word.end));
    // A word of nothing but "!" becomes an empty span, which matches no rule.
    const start = word.start + (found?.index ?? 0);
    return wordAt(text, start, start + (found?.[0].length ?? 0));
  });
}

/** A "!" at the end of a word may stand for "i", or simply be an exclamation mark. */
function readingsOf(text: string): Word[][] {
  const tokens = [...text.matchAll(TOKEN)].map(token =>
    wordAt(text, token.index, token.index + token[0].length),
  );
  const words = joinSpelled(text, tokens);
  if (!text.includes('!')) return [words];
  // The last reading trims before it joins. In "n g u!" the token "u!" reads as two letters and
  // stays apart, so only trimming it first yields "ngu".
  return [
    words,
    narrowed(text, words, TO_LAST_LETTER),
    narrowed(text, words, FIRST_TO_LAST_LETTER),
    joinSpelled(text, narrowed(text, tokens, FIRST_TO_LAST_LETTER)),
  ];
}

function offencesIn(words: Word[]): Span[] {
  const spans: Span[] = [];
  // Goes on behind a match, so the spans of one reading never overlap.
  for (let index = 0; index < words.length; ) {
    const rule = RULES.find(({ form, parts }) =>
      parts.every((part, at) => words[index + at]?.[form] === part),
    );
    const next = index + (rule?.parts.length ?? 1);
    if (rule) spans.push({ start: words[index]!.start, end: words[next - 1]!.end });
    index = next;
  }
  return spans;
}

export function locTu(text: string): string {
  if (!text) return text;
  const spans = readingsOf(text).flatMap(offencesIn);
  let masked = '';
  let done = 0;
  for (const { start, end } of spans.sort((a, b) => a.start - b.start)) {
    // Different readings often find the same word. A span that starts inside a masked stretch adds
    // no second mask but may lengthen the first: "ngu!" is found by three readings and becomes
    // "***!".
    if (start >= done) masked += `${text.slice(done, start)}***`;
    done = Math.max(done, end);
  }
  return masked + text.slice(done);
}
