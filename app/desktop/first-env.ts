import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const DEFAULT_ENV = [
  '# Cấu hình Velmora — sinh tự động trong lần chạy đầu.',
  '',
  '# Mặc định chỉ nghe trên máy này, nên chạy không mật khẩu vẫn an toàn.',
  'HOST=127.0.0.1',
  'PORT=4000',
  '',
  '# Muốn bấm Tapdesk từ điện thoại cùng WiFi thì làm đủ hai việc rồi mở lại app:',
  '#   1. Đặt mật khẩu vào ADMIN_PASSWORD bên dưới',
  '#   2. Đổi HOST thành 0.0.0.0',
  '# Thiếu bước 1 mà vẫn đổi HOST thì server từ chối khởi động, có chủ đích: không',
  '# có mật khẩu thì nút upload và nút bắn video mở cho bất kỳ ai trong mạng.',
  'ADMIN_PASSWORD=',
  '',
].join('\r\n');

/** A fresh install runs without a login and is reachable only from the machine itself. */
export function ensureEnvFile(userRoot: string): string {
  const path = join(userRoot, '.env');
  mkdirSync(userRoot, { recursive: true });
  if (!existsSync(path)) writeFileSync(path, DEFAULT_ENV);
  return path;
}
