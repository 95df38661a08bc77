import type { DonateConfigAnswer, DonatePageConfig } from '../../types/donations.ts';
import { asFields, isFields } from '../fields.ts';

/** The cloud answers with the donor page in two objects, either of which may be absent. */
export const pageConfigOf = ({ profile, config }: DonateConfigAnswer): DonatePageConfig | null =>
  isFields(profile) || isFields(config) ? { ...asFields(profile), ...asFields(config) } : null;
