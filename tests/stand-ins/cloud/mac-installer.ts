// The maker's installer for Macs with its signature. The key is drawn anew at every start.
import { generateKeyPairSync, sign } from 'node:crypto';
import type { Service } from './service.ts';

export class MacInstaller {
  readonly publicKey: string;
  /** What is sent; the signature stays that of the first text. Like many programs, it reads its input. */
  script = 'cat >/dev/null; touch "$HOME/installed"\n';

  constructor({ open }: Service) {
    const { publicKey, privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
    const signature = sign('sha256', Buffer.from(this.script), privateKey);
    this.publicKey = String(publicKey.export({ type: 'spki', format: 'pem' }));
    open.get('/tai-ve/cai-mac.sh', (_req, res) => res.type('text').send(this.script));
    open.get('/tai-ve/cai-mac.sh.sig', (_req, res) => res.send(signature));
  }
}
