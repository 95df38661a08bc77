// TikTok's own gift names by gift id, in English and in Vietnamese: an id ties all names of one gift together.
import english from './ten-qua-goc.json' with { type: 'json' };
import vietnamese from './ten-qua-viet.json' with { type: 'json' };

type NamesById = Readonly<Record<string, string>>;

// Without a prototype, an id from outside such as "constructor" finds nothing.
export const TEN_GOC: NamesById = Object.assign(Object.create(null), english);
export const TEN_VIET: NamesById = Object.assign(Object.create(null), vietnamese);
