// A partner's install tool leaves a one-time ticket on the customer's machine. It goes to the service as soon as
// somebody is signed in here, and makes that account the partner's customer.
import { readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import type { Clock } from '../../common/clock.ts';
import { asFields, asText, type Fields } from '../../common/fields.ts';
import { guarded } from '../../common/guarded.ts';
import { messageOf } from '../../common/message-of.ts';
import { parseJson } from '../../common/parse-json.ts';
import { every } from '../../common/timers.ts';
import type { TicketInfo, TicketResult } from '../../types/partner.ts';
import { DATA_DIR } from '../core/paths.ts';
import type { Cloud } from './client.ts';
import { cloudError, flagsOf } from './cloud-error.ts';
import { UNREADABLE_REPLY } from './service-link.ts';

export const TEP = join(DATA_DIR, 'partner-cai.json');

const FIRST_LOOK_MS = 20_000;
const LOOK_EVERY_MS = 60_000;

/** Partners try the customer's machine with their own account first; the ticket then waits for the customer. */
const KEEPING_REASONS: unknown[] = ['chinh-partner', 'chu'];

interface PartnerInstallTicket {
  ve: string;
  info: TicketInfo;
}

function readTicket(): PartnerInstallTicket | null {
  try {
    const { ve, tenPartner, maPartner, luc } = asFields(
      parseJson(readFileSync(TEP, 'utf8').replace(/^\uFEFF/, '')),
    );
    if (typeof ve !== 'string' || !ve) return null;
    const info = { tenPartner: asText(tenPartner), maPartner: asText(maPartner), luc: Number(luc) || null };
    return { ve, info };
  } catch {
    return null; // most machines have no such file
  }
}

/** Pages read the result, and the service may echo the ticket anywhere in it. */
function withoutTicket(reply: Fields, ve: string): TicketResult {
  return JSON.parse(JSON.stringify(reply), (key, value) => {
    if (key === 've') return undefined;
    return typeof value === 'string' ? value.replaceAll(ve, '…') : value;
  });
}

export class PartnerCai {
  private readonly cloud: Cloud;
  private readonly clock: Clock;
  private attempt: Promise<TicketResult | null> | undefined;
  /** The account for which the ticket is kept back. */
  private refusedName: string | null = null;
  private lastResult: TicketResult | null = null;

  constructor({ cloud, clock }: { cloud: Cloud; clock: Clock }) {
    this.cloud = cloud;
    this.clock = clock;
  }

  thongTin = (): TicketInfo | null => readTicket()?.info ?? null;

  ketQuaCuoi = (): TicketResult | null => this.lastResult;

  /** Callers at the same moment share one attempt. Null without a ticket or a sign-in. */
  ganNeuCo(): Promise<TicketResult | null> {
    this.attempt ??= this.guiVe().finally(() => {
      this.attempt = undefined;
    });
    return this.attempt;
  }

  /** Also a customer who was signed in before the partner came is attached. */
  batTuDong(): void {
    const look = () => {
      const isRefused = this.refusedName !== null && this.refusedName === this.cloud.status().username;
      return isRefused || this.ganNeuCo();
    };
    this.clock.after(FIRST_LOOK_MS, () => guarded('partner-cai', look));
    every(this.clock, LOOK_EVERY_MS, 'partner-cai', look);
  }

  private async guiVe(): Promise<TicketResult | null> {
    const ticket = readTicket();
    if (!ticket || !this.cloud.isLoggedIn()) return null;
    const { username } = this.cloud.status();
    try {
      const reply = await this.cloud.ganPartner(ticket.ve);
      // An empty answer tells nothing of the ticket.
      if (Object.keys(reply).length === 0) throw cloudError(UNREADABLE_REPLY);
      const isKept = reply.ok !== true && KEEPING_REASONS.includes(reply.lyDo);
      this.refusedName = isKept ? username : null;
      if (!isKept) this.discard(ticket);
      return this.record(ticket, reply);
    } catch (error) {
      const failure = { ok: false, note: messageOf(error) };
      if (flagsOf(error).status !== 400) return withoutTicket(failure, ticket.ve);
      this.discard(ticket);
      return this.record(ticket, failure);
    }
  }

  /** The install tool may have written a new ticket meanwhile. */
  private discard({ ve }: PartnerInstallTicket): void {
    if (readTicket()?.ve === ve) guarded('partner-cai', () => rmSync(TEP));
  }

  private record({ ve, info }: PartnerInstallTicket, reply: Fields): TicketResult {
    this.lastResult = { ...withoutTicket(reply, ve), ...info, luc: this.clock.now() };
    return this.lastResult;
  }
}
