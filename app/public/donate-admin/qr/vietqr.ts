// Reads the bank account out of a VietQR transfer code: an EMVCo payload of tag, length and value.
import type { BankAccount } from '../../../types/donations.ts';

const LONGEST_PAYLOAD = 2048;
const NAPAS = 'A000000727';
const TO_ACCOUNT = 'QRIBFTTA';
const REFUSAL =
  'Mã QR không phải VietQR chuyển khoản tài khoản hợp lệ. Hãy chọn QR nhận tiền từ app ngân hàng.';

function demand(condition: boolean): void {
  if (!condition) throw new Error(REFUSAL);
}

/** CRC-16/CCITT-FALSE as four hexadecimal digits. */
export function crc(bytes: Iterable<number>): string {
  // The sum is a 16-bit register. Each byte is mixed into its upper half, then shifted out bit by
  // bit, with 0x1021 mixed in whenever the top bit was set. The ASCII digits 123456789 give 29B1.
  let sum = 0xffff;
  for (const byte of bytes) {
    sum ^= byte << 8;
    for (let bit = 0; bit < 8; bit++) sum = ((sum << 1) ^ (sum & 0x8000 ? 0x1021 : 0)) & 0xffff;
  }
  return sum.toString(16).toUpperCase().padStart(4, '0');
}

const bytesOf = (text: string) => new TextEncoder().encode(text);

function textOf(bytes: Uint8Array): string {
  try {
    // Fatal mode makes a length that cuts a character in half an error instead of a replacement
    // character.
    return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(bytes);
  } catch {
    throw new Error(REFUSAL);
  }
}

/** One level of fields, by tag. Lengths count bytes. */
function fieldsOf(text = ''): Map<string, string> {
  const fields = new Map<string, string>();
  // For "5303704" the head is "5303": tag 53, length 3, so the field ends at byte 7 and holds
  // "704". A field takes at least its four head bytes, so the loop moves on even when the value is
  // empty.
  for (let rest = bytesOf(text); rest.length > 0; ) {
    const head = String.fromCharCode(...rest.subarray(0, 4));
    const tag = head.slice(0, 2);
    const end = 4 + Number(head.slice(2));
    demand(/^\d{4}$/.test(head) && !fields.has(tag) && end <= rest.length);
    fields.set(tag, textOf(rest.subarray(4, end)));
    rest = rest.subarray(end);
  }
  return fields;
}

export function parse(text: unknown): BankAccount {
  demand(typeof text === 'string' && text.length <= LONGEST_PAYLOAD);
  const payload = String(text).trim();
  demand(/6304[0-9a-f]{4}$/i.test(payload));
  const fields = fieldsOf(payload);
  // The checksum covers its own tag and length, "6304", so only the last four characters are cut
  // off.
  demand(fields.get('63')?.toUpperCase() === crc(bytesOf(payload.slice(0, -4))));
  demand(fields.get('00') === '01' && fields.get('53') === '704' && fields.get('58') === 'VN');
  // Fields nest three deep here. A missing level reads as an empty map, which the next demand
  // refuses.
  const merchant = fieldsOf(fields.get('38'));
  demand(merchant.get('00') === NAPAS && merchant.get('02') === TO_ACCOUNT);
  const account = fieldsOf(merchant.get('01'));
  const bankCode = account.get('00') ?? '';
  const accountNumber = account.get('01') ?? '';
  const accountName = fields.get('59')?.trim() ?? '';
  demand(/^\d{6}$/.test(bankCode) && /^\d{4,32}$/.test(accountNumber));
  // Refuses control characters, such as a line break, inside the name.
  demand([...accountName].every(character => character >= ' '));
  return { bankCode, accountNumber, accountName };
}
