/*
 * Builds the scene of a promotion around a scroll that carries the giver, the title and the rank.
 * The rank taken from `hang` decides how rich it is: the top three get the stronger radiance, and
 * rank 1 alone gets the rain of 26 drops and 22 instead of 16 from `canh`.
 */
import { randomBetween } from '../../../common/numbers.ts';
import { DANH_HIEU } from '../../../common/temple/tables.ts';
import type { TempleEffect } from '../../../types/temple.ts';
import { el } from '../../shared/lib/dom.ts';
import { soVN, titledRankOf } from '../page/figures.ts';
import { art, diamond, div, span, styled } from '../page/parts.ts';
import { canh, firstLine, giver, mainPicture, many, radiance, type Scene, secondLine } from './anatomy.ts';

const drop = (index: number): HTMLElement =>
  styled(div('drop', index % 4 === 0 ? '🪙' : '✦'), {
    left: `${randomBetween(0, 98)}%`,
    delay: `${randomBetween(0, 2.4)}s`,
    time: `${randomBetween(1.8, 3.2)}s`,
  });

export function veDanhHieu({ ten, hang, danhHieu, nguoi, kc }: TempleEffect<'danh-hieu'>): Scene {
  const rank = titledRankOf(hang);
  // A title sent with the effect wins; an empty one falls back to the table, where rank 1 is entry
  // 0. The diamonds appear only above zero.
  const silk = div(
    'silk',
    div('decree', '✦ SẮC PHONG ✦'),
    firstLine('Thí chủ ', giver(ten)),
    div('promoted', el('i', {}, 'thăng'), div('gilded', danhHieu || DANH_HIEU[rank - 1])),
    secondLine(
      `Top ${rank} bảng công đức`,
      kc > 0 && span('', ` · ${soVN(kc)}`, diamond()),
      nguoi === 'tiktok' && span('tag', 'TikTok'),
    ),
  );
  return {
    className: `promotion rank-${rank}`,
    behind: div('full-frame vignette'),
    inFront: rank === 1 && div('full-frame rain', ...many(26, drop)),
    layers: [
      div('light-column'),
      ...radiance(rank <= 3),
      div('layer ring', div('layer beams')),
      ...canh(rank === 1 ? 22 : 16),
      art('may-vang', 'cloud'),
      mainPicture(`top-${rank}`),
      div('scroll', silk, div('rod left'), div('rod right')),
    ],
  };
}
