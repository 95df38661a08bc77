// A stand-in for the maker's cloud service, which keeps its state in memory. Each feature is a class in a file of
// its own that adds its routes to `api` or `open` and its commands to `keys`, and has one line here.
import { Accounts } from './accounts.ts';
import { Backups } from './backups.ts';
import { Donations } from './donations.ts';
import { JarDesigns } from './jar-designs.ts';
import { MacInstaller } from './mac-installer.ts';
import { Partners } from './partners.ts';
import { Service } from './service.ts';
import { Store } from './store.ts';
import { Temples } from './temples.ts';

export class FakeCloud extends Service {
  // First, since it guards every route of `api` that is added after it.
  readonly accounts = new Accounts(this);
  readonly backups = new Backups(this, this.accounts);
  readonly store = new Store(this);
  readonly partners = new Partners(this, this.accounts);
  readonly jarDesigns = new JarDesigns(this, this.accounts);
  readonly macInstaller = new MacInstaller(this);
  readonly donations = new Donations(this, this.accounts);
  readonly temples = new Temples(this, this.accounts, this.donations);

  static start(port = 0): Promise<FakeCloud> {
    return new FakeCloud().listen(port);
  }
}
