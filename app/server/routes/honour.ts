/*
 * Maps the honour board's state, settings, cards and session reset onto routes that answer with
 * what the VinhDanh object returns.
 */
import { Router } from 'express';
import type { HonourState } from '../../types/honour.ts';
import { bodyOf, UserError } from '../core/http.ts';
import type { HonourAnswer, VinhDanh } from '../honour/vinh-danh.ts';

/**
 * A refusal comes back as an object with loi, not as an exception. Here it becomes a 400 with that
 * text, so what is returned is a real state.
 */
function granted(answer: HonourAnswer): HonourState {
  if ('loi' in answer) throw new UserError(400, answer.loi);
  return answer;
}

export const createVinhDanhRouter = (vinhDanh: VinhDanh): Router =>
  Router()
    .get('/', (_req, res) => res.json(vinhDanh.getState()))
    .post('/config', (req, res) => res.json(granted(vinhDanh.setConfig(bodyOf(req)))))
    .post('/the', (_req, res) => res.json(granted(vinhDanh.themThe())))
    .delete('/the/:id', (req, res) => res.json(vinhDanh.xoaThe(req.params.id)))
    .post('/dat-lai', (_req, res) => res.json(vinhDanh.datLaiPhien()));
