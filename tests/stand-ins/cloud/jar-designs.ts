/*
 * Keeps AI jar designs in memory, where a new order waits as a job in state CHO until `finish`
 * runs, directly or through the `jar` command. The routes reach designs through `own` and `asked`,
 * so an account sees and changes only what it ordered itself. `all` holds the very job objects
 * that the routes answer with, so a change of state shows in the next listing.
 */
import { readFileSync } from 'node:fs';
import type { Request } from 'express';
import type { JarDesignJob, JarDesignRequest, JarDesignState } from '../../../app/types/jar.ts';
import type { Account, Accounts } from './accounts.ts';
import { Refusal, type Service } from './service.ts';

/** Hollow, as a real design is; the designer's own sample is painted full of gifts. */
const SAMPLE = new URL('../../../app/public/likeboard/jar-3d/assets/jar-mystical.png', import.meta.url);

const HINTS = [
  { ma: 'hoang-gia', ten: 'Hoàng gia', moTa: 'Hũ pha lê viền vàng, đá đỏ, vương miện trên nắp' },
  { ma: 'keo-ngot', ten: 'Kẹo ngọt', moTa: 'Hũ tròn hồng pastel, nơ lớn, kẹo và bong bóng' },
];

interface Design {
  account: Account;
  job: JarDesignJob;
  isTrashed: boolean;
}

/** A design waits until it is told to finish, and then is the sample jar. */
export class JarDesigns {
  /** The newest first. */
  readonly all: Design[] = [];
  /** What every finished design holds, in Base64. */
  png: string | undefined = readFileSync(SAMPLE, 'base64');
  private readonly accounts: Accounts;

  constructor({ api, keys }: Service, accounts: Accounts) {
    this.accounts = accounts;
    api.get('/hu-qua-ai', (req, res) => {
      // Trashed designs leave the listing but stay in `all`, so they can still be fetched by id
      // and brought back with khoiPhuc.
      const thietKe = this.own(req).flatMap(({ job, isTrashed }) => (isTrashed ? [] : [job]));
      res.json({ thietKe, goiYPhongCach: { muc: HINTS }, sanSang: true } satisfies JarDesignState);
    });
    api.post('/hu-qua-ai', (req, res) => res.json(this.order(req)));
    api.get('/hu-qua-ai/:id/anh', (req, res) =>
      res.json({ png: this.png, ten: this.asked(req).job.yeuCau.ten }),
    );
    api.post('/hu-qua-ai/:id/yeu-thich', (req, res) => res.json(this.asked(req).job));
    api.post('/hu-qua-ai/:id/kho', (req, res) => {
      this.asked(req).isTrashed = !req.body.khoiPhuc;
      res.json({ ok: true });
    });
    keys.set('jar', {
      help: 'jar [reason]: the waiting jar designs finish, or fail for that reason',
      run: (...words) => this.finish(words.join(' ')),
    });
  }

  finish(loi = ''): void {
    // Only jobs still in CHO change, so an earlier outcome survives a second call. Without words
    // the reason is an empty string, which counts as success.
    for (const { job } of this.all)
      if (job.trangThai === 'CHO')
        Object.assign(job, loi ? { trangThai: 'LOI', loi } : { trangThai: 'XONG' });
  }

  private own(req: Request): Design[] {
    return this.all.filter(({ account }) => account === this.accounts.of(req));
  }

  private asked(req: Request): Design {
    // Somebody else's id gets the same 404 as an unknown one.
    const design = this.own(req).find(({ job }) => job.id === req.params.id);
    if (!design) throw new Refusal(404, 'Không tìm thấy thiết kế.');
    return design;
  }

  private order(req: Request): JarDesignJob {
    const { id, ten, phongCach }: JarDesignRequest = req.body;
    // The client chooses the id, so an order sent again gets the job it already has instead of a
    // second one.
    const known = this.own(req).find(({ job }) => job.id === id);
    if (known) return known.job;
    const job: JarDesignJob = { id, trangThai: 'CHO', yeuCau: { ten, phongCach } };
    this.all.unshift({ account: this.accounts.of(req), job, isTrashed: false });
    return job;
  }
}
