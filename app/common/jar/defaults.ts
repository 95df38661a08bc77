/*
 * Holds the choices and upper limits of the gift jar's settings and builds its default
 * configuration, whose game part comes from the gift defaults.
 */
import type { JarConfig, JarLettering, JarSkin, JarTint } from '../../types/jar.ts';
import { defaultJarGame } from './game-gifts.ts';

export const JAR_TINTS: readonly JarTint[] = ['bang', 'hong', 'vang', 'tim'];
export const JAR_SKINS: readonly JarSkin[] = ['cute', 'luxury', 'mystical', 'minimal', 'halloween', 'custom'];
export const JAR_LETTERINGS: readonly JarLettering[] = ['auto', 'rounded', 'serif', 'modern'];

export const MOST_BEADS = 10_000;
export const MOST_STOLEN_BEADS = 2000;

/**
 * Builds a new object on each call, nested game included, so changing one jar's settings leaves
 * the next default untouched.
 */
export const defaultJar = (): JarConfig => ({
  tieuDe: 'HỦ QUÀ',
  mau: 'bang',
  coQua: 1.4,
  chenh: 1,
  tran: true,
  toiDa: MOST_BEADS,
  thongBao: true,
  thongBaoGiay: 3,
  hienKhi: 'luon',
  tuDatLai: true,
  top: true,
  skin: 'cute',
  mauChu: '#ffe0a0',
  coChu: 54,
  doNoiChu: 1,
  doBongChu: 0.8,
  kieuChu: 'auto',
  troChoi: defaultJarGame(),
  giaoDienGon: 1,
});
