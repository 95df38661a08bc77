import { type Request, Router } from 'express';
import type { Fields } from '../../common/fields.ts';
import { readId } from '../../common/numbers.ts';
import type { TriggerRule } from '../../types/rows.ts';
import { bodyOf, UserError } from '../core/http.ts';
import { triggerRules } from '../store/index.ts';
import { validatePayload } from './rule-checks.ts';

/** Takes off the air whatever the rule has queued, playing or sounding. */
function cutEffects(req: Request, ruleId: number): void {
  const engine: { boLuat(ruleId: number): void } = req.app.locals['triggerEngine'];
  engine.boLuat(ruleId);
}

function ruleOf(req: Request): TriggerRule {
  const rule = triggerRules.get(readId(req.params['id']));
  if (!rule) throw new UserError(404, 'Không tìm thấy rule');
  return rule;
}

/** What an edit leaves out stays as it is stored. */
function checkedBody(req: Request, stored?: TriggerRule): Fields {
  const body = bodyOf(req);
  const refusal = validatePayload({ ...stored, ...body }, stored?.id ?? null);
  if (refusal) throw new UserError(400, refusal);
  return body;
}

function switchRule(req: Request): TriggerRule | undefined {
  const { id } = ruleOf(req);
  const { enabled } = bodyOf(req);
  if (typeof enabled !== 'boolean') throw new UserError(400, 'enabled phải là true hoặc false');
  const rule = triggerRules.setEnabled(id, enabled);
  if (!enabled) cutEffects(req, id);
  return rule;
}

/** The rule engine reads the enabled rules for every event, so a saved rule counts from the next one on. */
export function createTriggersRouter(): Router {
  const router = Router();
  router.get('/', (_req, res) => {
    res.json(triggerRules.list());
  });
  router.post('/', (req, res) => {
    res.status(201).json(triggerRules.create(checkedBody(req)));
  });
  router.put('/:id', (req, res) => {
    const rule = ruleOf(req);
    res.json(triggerRules.update(rule.id, checkedBody(req, rule)));
  });
  router.patch('/:id/enabled', (req, res) => {
    res.json(switchRule(req));
  });
  router.delete('/:id', (req, res) => {
    const rule = triggerRules.get(readId(req.params['id']));
    if (rule) {
      triggerRules.delete(rule.id);
      cutEffects(req, rule.id);
    }
    res.json({ ok: true });
  });
  return router;
}
