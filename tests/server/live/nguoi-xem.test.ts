/*
 * Feeds sender records to docNguoiXem and compares the complete viewer that comes back. A case
 * lists just the fields in which the viewer differs from `nobody`, and the loop lays these over
 * it. A field that is filled without cause therefore fails a case as surely as one that is missed.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { docNguoiXem } from '../../../app/server/live/nguoi-xem.ts';
import type { WebcastUser } from '../../../app/server/live/webcast-records.ts';
import type { ViewerInfo } from '../../../app/types/live.ts';

const picture = (name: string) => ({ uri: name, urlList: [`https://pictures.test/${name}`] });
const at = (name: string) => `https://pictures.test/${name}`;

const nobody: ViewerInfo = {
  ten: 'Ai đó',
  id: '',
  userId: null,
  avatar: null,
  capTang: 0,
  capTimDoi: 0,
  timDoi: { cap: 0, diem: null, anh: null },
  tenDoi: '',
  hoVe: null,
  superFan: null,
};

const cases: [string, WebcastUser, Partial<ViewerInfo>][] = [
  ['nothing known', {}, {}],
  [
    'an @ID in place of a name',
    { displayId: '@lan.test', idStr: '12' },
    { ten: 'lan.test', id: 'lan.test', userId: '12' },
  ],
  [
    'levels on badges, the club name beside them',
    {
      badgeList: [
        { sceneType: 8, privilegeLogExtra: { level: '25' } },
        { sceneType: 10, text: { defaultPattern: 'Lv.12' } },
        { sceneType: 10, combine: { str: 'Lv. 12', icon: picture('heart') } },
        { sceneType: 10, combine: { str: ' Nhà Lan ' } },
      ],
    },
    { capTang: 25, capTimDoi: 12, timDoi: { cap: 12, diem: null, anh: at('heart') }, tenDoi: 'Nhà Lan' },
  ],
  [
    'levels in their older places',
    {
      payGrade: { level: 9 },
      fansClub: {
        data: {
          clubName: 'x'.repeat(50),
          badge: { icons: { 1: { urlList: ['ftp://no'] }, 2: picture('icon') } },
        },
      },
      fansClubInfo: { fansLevel: 4, fansScore: 120 },
    },
    { capTang: 9, capTimDoi: 4, timDoi: { cap: 4, diem: 120, anh: at('icon') }, tenDoi: 'x'.repeat(40) },
  ],
  [
    'a guardian whose badge speaks of subscribing is no Super Fan',
    { badgeList: { sceneType: 6, image: { image: picture('Guardian_subscriber') } } },
    { hoVe: { anh: at('Guardian_subscriber') } },
  ],
  [
    'a guardian by an icon alone',
    { realTimeIcons: [picture('new'), picture('ho-ve')] },
    { hoVe: { anh: at('ho-ve') } },
  ],
  [
    'a subscriber whose picture stands elsewhere',
    { badgeList: [{ sceneType: 7 }], subscribeInfo: { badge: { previewImg: picture('sub') } } },
    { superFan: { anh: at('sub') } },
  ],
  [
    'a subscriber without a badge',
    { subscribeInfo: { isSubscribedToAnchor: true } },
    { superFan: { anh: null } },
  ],
  [
    'a level badge gives no title',
    { badgeList: [{ sceneType: 8, text: { key: 'subscription_level' } }] },
    {},
  ],
];

for (const [what, user, seen] of cases) {
  test(`a viewer is read from the sender record: ${what}`, () => {
    // `seen` is spread last so that its fields win over the empty ones.
    assert.deepEqual(docNguoiXem(user), { ...nobody, ...seen });
  });
}
