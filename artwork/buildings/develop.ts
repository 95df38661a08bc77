/**
 * Converts summed light to a canvas in one pass: each covered pixel is divided by its coverage and
 * tone-mapped into the picture, while its excess red sets the alpha of an orange glow that is
 * blurred and screened on top.
 */
const SHOULDER = 0.6;
const BLOOM_FROM = 1.15;

/** Linear light to a screen value; highlights roll off instead of clipping. */
function tone(light: number): number {
  // Light up to 0.6 passes unchanged; tanh squeezes the rest into the remaining 0.4, so nothing
  // exceeds 255. Light 1 becomes 0.866, then about 238.
  const over = Math.max(0, light - SHOULDER) / (1 - SHOULDER);
  return 255 * (Math.min(light, SHOULDER) + (1 - SHOULDER) * Math.tanh(over * 0.8)) ** (1 / 2.1);
}

function canvasOf(image: ImageData): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement('canvas'), {
    width: image.width,
    height: image.height,
  });
  canvas.getContext('2d')!.putImageData(image, 0, 0);
  return canvas;
}

/** Turns summed light (premultiplied, bottom row first) into a picture whose lamps bloom. */
export function develop(exposure: Float32Array, width: number, height: number): HTMLCanvasElement {
  const picture = new ImageData(width, height);
  const bloom = new ImageData(width, height);
  for (let pixel = 0; pixel < width * height; pixel++) {
    const source = ((height - 1 - Math.floor(pixel / width)) * width + (pixel % width)) * 4;
    const cover = exposure[source + 3]!;
    if (cover === 0) continue;
    const [red, green, blue] = [0, 1, 2].map(channel => exposure[source + channel]! / cover);
    picture.data.set([tone(red!), tone(green!), tone(blue!), cover * 255], pixel * 4);
    // Red at or below 1.15 gives a negative alpha, which the clamped array stores as 0.
    bloom.data.set([255, 150, 50, (red! - BLOOM_FROM) * cover * 255], pixel * 4);
  }
  const canvas = canvasOf(picture);
  const context = canvas.getContext('2d')!;
  context.globalCompositeOperation = 'screen';
  context.globalAlpha = 0.6;
  context.filter = `blur(${width / 110}px)`;
  context.drawImage(canvasOf(bloom), 0, 0);
  return canvas;
}
