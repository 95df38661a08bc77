// What lies in the jar and in the stolen bag: the counters, the trial drop and the emptying.
import { MOST_BEADS } from '../../../common/jar/defaults.ts';
import { clamp } from '../../../common/numbers.ts';
import type { JarCounts } from '../../../types/jar.ts';
import type { SampleGift } from '../../../types/layers-preview.ts';
import type { GiftRow } from '../../../types/rows.ts';
import { callApi } from '../../shared/lib/api.ts';
import { byId, setText } from '../../shared/lib/dom.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { readRows } from '../../shared/lib/read-rows.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import type { AdminPage } from '../frame/page.ts';
import { samplesOf } from './rules.ts';

/**
 * The preview gets the full sample of up to twelve gifts, the server only the first eight.
 * samplesOf sorts by price, so those are the cheapest ones.
 */
const SAMPLES_FOR_SERVER = 8;

/**
 * Only a failure is reported. The counters are not reset here, because they change through veDem
 * alone.
 */
async function emptyJar(): Promise<void> {
  const question = 'Đổ hết quà trong hủ và xoá top 3 người tặng? Hủ trên OBS cũng trống theo.';
  if (!(await hoiDialog(question, 'Đổ hủ', true))) return;
  const { ok } = await callApi('/api/lop-phu/do-hu', { method: 'POST' });
  if (!ok) thongBao('Không đổ hủ được', 'loi');
}

export function startJarContents({ socket, guiXem }: AdminPage): void {
  const counts = { soVien: 0, biTrom: 0, xuBiTrom: 0 };
  // Merges a partial change into the shared counts and redraws all three, so a caller that knows
  // only the bead count leaves the stolen figures as they were.
  const veDem = (change: Partial<JarCounts>) => {
    Object.assign(counts, change);
    // The counts are kept by adding and subtracting, so they can drift past the ends: 3 beads less
    // a turn of 5 gives -2, which is stored and shown as 0.
    counts.soVien = clamp(counts.soVien, 0, MOST_BEADS);
    setText(byId('hu-dem'), `${formatNumber(counts.soVien)} viên`);
    setText(byId('hu-tc-bi-trom'), `${formatNumber(counts.biTrom)} món`);
    setText(byId('hu-tc-khien'), `${formatNumber(counts.xuBiTrom)} xu`);
  };
  // every new connection is told the whole contents
  socket.on('hu-qua-du', ({ vien, biTrom, xuBiTrom }) => veDem({ soVien: vien.length, biTrom, xuBiTrom }));
  // Here vien is a number to add, while the full message above carries a list that is counted.
  socket.on('hu-qua', ({ vien }) => veDem({ soVien: counts.soVien + vien }));
  // A turn of the trom side takes its beads out and the other side puts them back. The two stolen
  // figures arrive as totals and replace the old ones.
  socket.on('hu-tro-choi', ({ phe, vienTacDong, biTrom, xuBiTrom }) =>
    veDem({ soVien: counts.soVien + (phe === 'trom' ? -1 : 1) * vienTacDong.length, biTrom, xuBiTrom }),
  );

  // Kept after the first successful read, so later presses skip the request. If no rows come back
  // it stays undefined, the trial runs with an empty sample, and the next press asks again.
  let samples: SampleGift[] | undefined;
  byId('hu-tha-thu').onclick = async () => {
    const rows = samples ? undefined : await readRows<GiftRow>('/api/gifts');
    if (rows) samples = samplesOf(rows);
    const qua = samples ?? samplesOf([]);
    guiXem({ loai: 'vzl-lop-phu-hu-thu', qua });
    // trial turns need beads of the same kind in the server's jar
    const body = { qua: qua.slice(0, SAMPLES_FOR_SERVER) };
    const { ok, data } = await callApi<JarCounts>('/api/lop-phu/hu-tha-thu', { body });
    // Only the bead count is taken from the answer, which leaves the stolen figures alone.
    if (ok) veDem({ soVien: data.soVien });
  };
  byId('hu-do').onclick = emptyJar;
}
