/*
 * Sends the password of the login form to the server and leaves the page once it is accepted. The
 * button is disabled while a request runs; a failed one puts its text on the page and allows
 * another try.
 */
import { callApi } from '../shared/lib/api.ts';
import { byId } from '../shared/lib/dom.ts';
import { trangTiep } from './lib/next-page.ts';

const form = byId<HTMLFormElement>('login-form');
const password = byId<HTMLInputElement>('password');
const button = byId<HTMLButtonElement>('login-button');
const problem = byId('login-error');

async function logIn(): Promise<void> {
  problem.hidden = true;
  button.disabled = true;
  button.textContent = 'Đang kiểm tra...';
  const { ok, noAnswer, error } = await callApi('/login', {
    body: { password: password.value },
    fallback: 'Đăng nhập thất bại',
    unreachable: 'Không kết nối được tới server',
  });
  button.disabled = false;
  button.textContent = 'Đăng nhập';
  if (ok) {
    // replace takes the login page out of the history, so Back does not lead to it.
    location.replace(trangTiep(new URLSearchParams(location.search).get('next'), location.href));
    return;
  }
  problem.textContent = error;
  problem.hidden = false;
  // After a refusal the next keystroke overwrites the password; without an answer it stays as
  // typed, ready to be sent again.
  if (!noAnswer) password.select();
}

form.addEventListener('submit', event => {
  event.preventDefault();
  void logIn();
});
password.focus();
