export * from './animals.ts';
export * from './body.ts';
export * from './ears.ts';
export * from './face.ts';
export * from './figure.ts';
export * from './flowers.ts';
export * from './plush.ts';
export * from './puppet.ts';
