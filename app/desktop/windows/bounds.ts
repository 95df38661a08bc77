// Where the control panel stands, from one run to the next.
import { readFileSync } from 'node:fs';
import { type BrowserWindow, type Rectangle, screen } from 'electron';
import { ghiThay } from '../ghi-thay.ts';

/** So much of a window must lie on a screen for the user to get hold of it. */
const GRIP_PX = 80;
const PANEL = { width: 460, height: 780 };

export function docKhungDieuKhien(file: string): Rectangle | null {
  try {
    const { x, y, width, height } = JSON.parse(readFileSync(file, 'utf8')).dieuKhien;
    return [x, y, width, height].every(Number.isFinite) ? { x, y, width, height } : null;
  } catch {
    return null; // nothing saved, or nothing readable
  }
}

export function ghiKhungDieuKhien(file: string, dieuKhien: Rectangle): void {
  try {
    ghiThay(file, JSON.stringify({ dieuKhien }));
  } catch {
    // The panel then opens at its usual place.
  }
}

/** The bounds, if they are still on a screen. */
export function khungConThay(k: Rectangle | null | undefined): Rectangle | null {
  if (!k) return null;
  const area = screen.getDisplayMatching(k).workArea;
  const fitsAcross = k.x < area.x + area.width - GRIP_PX && k.x + k.width > area.x + GRIP_PX;
  const fitsDown = k.y >= area.y - 20 && k.y < area.y + area.height - GRIP_PX;
  return fitsAcross && fitsDown ? k : null;
}

/** A narrow column at the right edge, next to OBS. */
export function khungDieuKhienMacDinh(window: BrowserWindow): Rectangle {
  const area = screen.getDisplayMatching(window.getBounds()).workArea;
  return {
    x: area.x + area.width - PANEL.width - 24,
    y: area.y + 20,
    width: PANEL.width,
    height: Math.min(PANEL.height, area.height - 40),
  };
}
