export * from './body.ts';
export * from './ears.ts';
export * from './face.ts';
export * from './figure.ts';
export * from './plush.ts';
export * from './poses.ts';
export * from './puppet.ts';
