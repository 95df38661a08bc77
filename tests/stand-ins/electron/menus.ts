/*
 * Keeps menus and the tray icon as plain objects in memory, where items can be looked up by label
 * and clicked. Static fields hold the application menu and the newest tray, so that they can be
 * reached without a reference. A click first finds its item, going down one submenu for each
 * label.
 */
import { EventEmitter } from 'node:events';
import type { MenuItemConstructorOptions } from 'electron';

export class Menu {
  static application: Menu | undefined;
  static buildFromTemplate = (items: MenuItemConstructorOptions[]) => new Menu(items);

  static setApplicationMenu(menu: Menu): void {
    Menu.application = menu;
  }

  readonly items: MenuItemConstructorOptions[];

  constructor(items: MenuItemConstructorOptions[]) {
    this.items = items;
  }

  /** The item at the end of a path of labels. */
  find(label: string, ...further: string[]): MenuItemConstructorOptions {
    const item = this.items.find(candidate => candidate.label === label);
    if (!item) throw new Error(`No item "${label}"`);
    const [next, ...rest] = further;
    // The new Menu wraps the same item objects, so a change to a found item shows in the original
    // menu.
    return next ? new Menu(item.submenu as MenuItemConstructorOptions[]).find(next, ...rest) : item;
  }

  click(label: string, ...further: string[]): void {
    const item = this.find(label, ...further);
    // Flipped before the handler runs, so that the handler reads the new state.
    if (item.type === 'checkbox') item.checked = !item.checked;
    (item.click as (clicked: unknown) => void)(item);
  }
}

export class Tray extends EventEmitter {
  static shown: Tray | undefined;

  readonly icon: unknown;
  readonly balloons: { title: string; content: string }[] = [];
  tip = '';
  menu = new Menu([]);

  constructor(icon: unknown) {
    super();
    this.icon = icon;
    Tray.shown = this;
  }

  isDestroyed = () => false;
  displayBalloon = (balloon: { title: string; content: string }) => this.balloons.push(balloon);

  setToolTip(tip: string): void {
    this.tip = tip;
  }

  setContextMenu(menu: Menu): void {
    this.menu = menu;
  }
}
