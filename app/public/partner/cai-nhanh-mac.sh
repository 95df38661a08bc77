#!/bin/bash
# Installs Velmora on a customer's Mac and leaves the partner's install ticket for it. For bash 3.2.
# This text arrives on standard input, where any program that it starts could eat the rest: so all of it is
# functions, and the last line calls them with another input.
set -e

SERVICE_URL='{{MAKER_SERVICE_URL}}'
INSTALLER_KEY='{{MAKER_INSTALLER_KEY}}'

fail() {
  printf '%s\n' "$1" >&2
  exit 1
}

clean_up() {
  stty echo </dev/tty || true
  rm -rf "$folder"
}

# Prints an expression over `input`, which is the standard input: every user can read a program's arguments.
evaluate() {
  osascript -l JavaScript -e "
    ObjC.import('Foundation');
    var data = \$.NSFileHandle.fileHandleWithStandardInput.readDataToEndOfFile;
    var input = ObjC.unwrap(\$.NSString.alloc.initWithDataEncoding(data, \$.NSUTF8StringEncoding)) || '';
    var lines = input.split('\n');
    var reply = {};
    try { reply = JSON.parse(input) || {}; } catch (error) {}
    $1"
}

from_reply() {
  printf '%s' "$reply" | evaluate "$1"
}

ask_for_ticket() {
  local username password machine body
  printf 'Số điện thoại hoặc email Partner: '
  read -r username </dev/tty
  stty -echo </dev/tty
  printf 'Mật khẩu Partner (gõ không hiện chữ): '
  IFS= read -r password </dev/tty
  stty echo </dev/tty
  printf '\n'
  machine=$(scutil --get ComputerName 2>/dev/null || hostname)
  body=$(printf '%s\n' "$username" "$password" "$machine" |
    evaluate 'JSON.stringify({ username: lines[0], password: lines[1], tenMay: lines[2] })')
  reply=$(printf '%s' "$body" | curl --silent --max-time 30 --header 'Content-Type: application/json' \
    --data-binary @- "$SERVICE_URL/api/app/partner/cai-nhanh") || reply=''
  unset password body
}

write_ticket() {
  local data="$HOME/Library/Application Support/Morvantine Live/data"
  mkdir -p "$data"
  # The app may be running, and must never read half a ticket.
  (
    umask 077
    from_reply "JSON.stringify({ ve: reply.ve, tenPartner: reply.tenPartner || '',
      maPartner: reply.maPartner || '', luc: $(date +%s)000 })" >"$data/partner-cai.json.tam"
  )
  mv -f "$data/partner-cai.json.tam" "$data/partner-cai.json"
}

download() {
  curl --fail --silent --location --max-time 120 --output "$folder/$1" "$SERVICE_URL/tai-ve/$1" ||
    fail 'Không tải được bộ cài Velmora — kiểm tra mạng rồi thử lại.'
}

install_app() {
  download cai-mac.sh
  download cai-mac.sh.sig
  printf '%s\n' "$INSTALLER_KEY" >"$folder/key.pem"
  openssl dgst -sha256 -verify "$folder/key.pem" -signature "$folder/cai-mac.sh.sig" "$folder/cai-mac.sh" \
    >/dev/null 2>&1 || fail 'Bộ cài tải về không mang chữ ký của Morvantine nên không được chạy. Hãy báo cho Morvantine.'
  bash "$folder/cai-mac.sh"
}

main() {
  local reason name
  folder=$(mktemp -d "${TMPDIR:-/tmp}/velmora.XXXXXX")
  trap clean_up EXIT
  printf '\n== Velmora — cài nhanh cho khách (Partner) — Mac ==\n\n'
  ask_for_ticket
  if [ -z "$(from_reply "String(reply.ve || '')")" ]; then
    reason=$(from_reply "String(reply.error || '')")
    fail "Không lấy được vé cài: ${reason:-Không kết nối được máy chủ — kiểm tra mạng rồi thử lại.}"
  fi
  name=$(from_reply "String(reply.tenPartner || '')")
  printf 'Đã nhận vé cài của Partner %s (%s).\n' "$name" "$(from_reply "String(reply.maPartner || '')")"
  write_ticket
  printf 'Đã ghi vé vào máy khách.\n\n'
  install_app
  printf '\nXong! Khách đăng nhập hoặc đăng ký tài khoản trong Velmora là tài khoản tự thuộc về Partner %s.\n\n' "$name"
}

main </dev/null
