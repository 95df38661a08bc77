/** The question of the test donation and of the preview's sample card. */
export const SAMPLE_QUIZ = {
  options: { question: 'Idol thích màu gì nhất?', answers: ['Hồng', 'Xanh', 'Tím', 'Vàng'] },
  result: { index: 0, label: 'Đáp án: Hồng' },
};
