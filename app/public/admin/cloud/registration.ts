import { messageOf } from '../../../common/message-of.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { el } from '../../shared/lib/dom.ts';
import { openDialog } from '../../shared/lib/layers/open-dialog.ts';
import { apiCloud } from './api.ts';

interface NewAccount {
  phone: string;
  password: string;
  email: string;
}

const input = (type: string, autocomplete: AutoFill) =>
  el('input', { className: 'input', type, autocomplete, required: true });

const field = (label: string, control: HTMLElement) =>
  el('label', { className: 'field' }, el('span', {}, label), control);

/** Stays open until the service has made the account; null when the user gives up. */
export function openRegistration(typedPhone: string): Promise<NewAccount | null> {
  const phone = input('tel', 'username');
  const email = input('email', 'email');
  const password = input('password', 'new-password');
  const refusal = el('p', { className: 'error-text', hidden: true, attrs: { role: 'alert' } });
  const cancel = el('button', { type: 'button', className: 'btn btn-sm' }, 'Huỷ');
  const create = el('button', { className: 'btn btn-sm btn-primary' }, 'Tạo tài khoản');
  const form = el(
    'form',
    { className: 'card', attrs: { 'aria-label': 'Tạo tài khoản đám mây' } },
    el('h2', { className: 'dialog-head' }, 'Tạo tài khoản đám mây'),
    field('Số điện thoại', phone),
    field('Email (để sau này lấy lại mật khẩu)', email),
    field('Mật khẩu', password),
    refusal,
    el('div', { className: 'dialog-actions' }, cancel, create),
  );
  const { answer, answered } = openDialog<NewAccount>(form);
  cancel.onclick = () => answer(null);
  form.onsubmit = async event => {
    event.preventDefault();
    const body = { phone: phone.value.trim(), password: password.value, email: email.value.trim() };
    try {
      await whileBusy(create, () => apiCloud('/register', { body }));
      answer(body);
    } catch (error) {
      refusal.textContent = messageOf(error);
      refusal.hidden = false;
    }
  };
  phone.value = typedPhone;
  phone.focus();
  return answered;
}
