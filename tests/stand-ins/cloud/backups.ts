/*
 * Stores settings backups in memory and serves them to the account that made them. Requests are
 * resolved to an account through `Accounts`, and listing, reading and deleting go through the same
 * filter by owner. Saving compares the new settings with the owner's newest backup and stores
 * nothing if they are equal.
 */
import type { Request } from 'express';
import { databaseTime } from '../../../app/common/database-time.ts';
import type { CloudBackupEntry } from '../../../app/types/cloud.ts';
import type { SettingsExportFile } from '../../../app/types/settings-file.ts';
import type { Account, Accounts } from './accounts.ts';
import { Refusal, type Service } from './service.ts';

interface Backup {
  account: Account;
  snapshot: CloudBackupEntry;
  config: SettingsExportFile;
}

/**
 * Blanking the export time makes two exports of the same settings equal. The comparison is of JSON
 * text, so a different order of keys counts as a change.
 */
const contentOf = (config: SettingsExportFile): string => JSON.stringify({ ...config, exportedAt: null });

export class Backups {
  /** The newest first. */
  readonly all: Backup[] = [];
  private readonly accounts: Accounts;
  private lastId = 0;

  constructor({ api }: Service, accounts: Accounts) {
    this.accounts = accounts;
    api.get('/config', (req, res) => res.json({ snapshots: this.own(req).map(({ snapshot }) => snapshot) }));
    api.post('/config', (req, res) => res.json(this.add(req)));
    api.get('/config/:id', (req, res) => {
      const { snapshot, config } = this.asked(req);
      res.json({ snapshot, config });
    });
    api.delete('/config/:id', (req, res) => {
      // `asked` throws when nothing is found, so `indexOf` gets an entry of the list and `splice`
      // is not called with -1.
      this.all.splice(this.all.indexOf(this.asked(req)), 1);
      res.json({ ok: true });
    });
  }

  private own(req: Request): Backup[] {
    return this.all.filter(({ account }) => account === this.accounts.of(req));
  }

  /**
   * Another account's backup gives the same 404 as an unknown id; an id that is no number becomes
   * NaN and matches nothing.
   */
  private asked(req: Request): Backup {
    const backup = this.own(req).find(({ snapshot }) => snapshot.id === Number(req.params.id));
    if (!backup) throw new Refusal(404, 'Không tìm thấy bản sao lưu.');
    return backup;
  }

  private add(req: Request) {
    const { config, note = null }: { config: SettingsExportFile; note?: string | null } = req.body;
    const [latest] = this.own(req);
    // Only the newest backup is compared, so saving A, B and then A again stores three.
    if (latest && contentOf(latest.config) === contentOf(config)) return { unchanged: true };
    const { account, deviceName } = this.accounts.deviceOf(req);
    const summary = {
      triggerRules: config.triggerRules?.length ?? 0,
      deckSlots: config.deckSlots?.length ?? 0,
      overlayChannels: config.overlayChannels.length,
    };
    // The id comes from a counter and not from the list's length, so deleting a backup does not
    // free its number.
    const snapshot = { id: ++this.lastId, createdAt: databaseTime(Date.now()), summary, deviceName, note };
    // Putting it in front keeps the newest first, which `own` preserves and the comparison above
    // needs.
    this.all.unshift({ account, snapshot, config });
    return { snapshot };
  }
}
