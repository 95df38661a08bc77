// The fortune sticks. All are favourable: this is a game, not a divination.

const SAYINGS = {
  'Đại cát': [
    'Tài lộc gõ cửa, nhớ mở cửa thật nhanh!',
    'Cầu gì được nấy, hôm nay cứ mạnh dạn ước.',
    'Quý nhân đang ở rất gần, có khi ngay trong live này.',
    'Việc khó hoá dễ, việc dễ hoá xong.',
    'Ví sắp dày lên, nụ cười cũng tươi theo.',
    'Cả nhà mạnh khoẻ, bữa cơm nào cũng rộn tiếng cười.',
    'Thi đâu đỗ đó, làm đâu thắng đó.',
    'Duyên lành đã tới, người thương cũng đang thương mình.',
  ],
  'Thượng cát': [
    'Tin vui đang trên đường tới, nhớ sạc điện thoại.',
    'Công sức bấy lâu sắp được đền đáp xứng đáng.',
    'Ra đường gặp đèn xanh, về nhà có cơm ngon.',
    'Sếp sắp khen, đồng nghiệp sắp khao.',
    'Buôn may bán đắt, đơn về không kịp gói.',
    'Một chuyến đi vui đang chờ phía trước.',
    'Bạn cũ sắp nhắn tin, mang theo chuyện lành.',
    'Nói lời dễ thương, nhận lại gấp mười.',
    'Điều đang lo rồi sẽ êm đẹp hơn mình tưởng.',
    'Nhan sắc lên hương, chụp tấm nào đẹp tấm đó.',
  ],
  'Trung cát': [
    'Chậm mà chắc, bước nào cũng gần đích hơn.',
    'Tối nay ngủ ngon, sáng mai gặp may.',
    'Gọi về nhà một cuộc, lòng ấm cả tuần.',
    'Món đồ tìm mãi sắp tự hiện ra.',
    'Kiên nhẫn thêm chút nữa, hoa sắp nở rồi.',
    'Có người đang thầm quý mến bạn đó.',
    'Học thêm một điều mới, mở thêm một cánh cửa.',
    'Cho đi một nụ cười, nhận về một ngày vui.',
    'Dọn lại góc bàn, ý hay tự tìm đến.',
    'Tâm an thì đi đâu cũng thấy nắng đẹp.',
  ],
  'Tiểu cát': [
    'Sắp có người mời trà sữa, nhớ gọi thêm trân châu.',
    'Túi áo cũ đang giữ giùm bạn một tờ tiền lẻ.',
    'Uống một ly nước, vận may tươi lại liền.',
    'Mưa vừa tạnh đúng lúc bạn ra đường.',
    'Đơn hàng đang chờ sẽ tới sớm một ngày.',
    'Gõ mõ ba cái, muộn phiền bay đi một nửa.',
    'Hôm nay ăn gì cũng thấy ngon.',
    'Ngồi lại live thêm chút, niềm vui nhỏ sắp ghé qua.',
  ],
};

/**
 * Numbers the sticks from 1 straight through the grades, in the order in which SAYINGS lists them:
 * 1 to 8 are 'Đại cát', 9 to 18 'Thượng cát', 19 to 28 'Trung cát' and 29 to 36 'Tiểu cát'. A
 * saying inserted in the middle shifts the number of each one after it.
 */
const QUE = Object.entries(SAYINGS)
  .flatMap(([loai, sayings]) => sayings.map(cau => ({ loai, cau })))
  .map((stick, index) => ({ so: index + 1, ...stick }));

/**
 * Each stick is equally likely, so a grade's chance follows its count of sayings: 8 in 36 for 'Đại
 * cát', 10 in 36 for 'Trung cát'. A rand of 0.5 gives index 18, which is stick 19. The remainder
 * matters only for a rand that returns exactly 1: index 36 would be past the end and wraps to
 * stick 1.
 */
export const rutQue = (rand: () => number = Math.random) =>
  QUE[Math.floor(rand() * QUE.length) % QUE.length]!;
