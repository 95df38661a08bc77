// The one import of a recipe.
export * from './borrowed.ts';
export * from './canvas.ts';
export * from './chance.ts';
export * from './curves.ts';
export * from './jewels.ts';
export * from './lettering.ts';
export * from './materials.ts';
export * from './ornaments.ts';
export * from './pen.ts';
export * from './placing.ts';
export * from './shapes.ts';
export { show } from './sheet.ts';
export * from './studio.ts';
