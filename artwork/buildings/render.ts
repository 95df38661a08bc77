/*
 * Renders a Model to a canvas as the mean of 24 WebGL passes. photograph sets up the camera, one
 * shadow-casting light, the lamp lights and the scene, and paints the water's reflection once.
 * Each pass then moves the lights, shifts the camera by a fraction of a pixel, draws to a float
 * target and adds the pixels to a running sum, which develop turns into the canvas. The reflection
 * has to come before the loop because it relies on the camera without that shift.
 */
import * as THREE from 'three';
import { develop } from './develop.ts';
import { WATER_LEVEL } from './island.ts';
import { type Finish, type Model, type Spot, vector } from './model.ts';

export interface View {
  /** Width and height of the picture in pixels. */
  size: readonly [number, number];
  /** The point in the middle of the picture, and how much of the scene shows from there to the top edge. */
  centre: Spot;
  reach: number;
  /**
   * Both angles are in radians. A turn of 0 looks from +z and a positive one swings the camera
   * towards +x; pitch lifts it above the horizontal.
   */
  turn?: number;
  pitch?: number;
}

const PASSES = 24;
const SUN_EVERY = 3;
const LAMPS_PER_PASS = 2;
const DISTANCE = 45;

function cameraFor({ size, centre, reach, turn = 0.36, pitch = 0.3 }: View): THREE.PerspectiveCamera {
  // The field of view is vertical, so half of it must span `reach` at the centre's distance. A
  // reach of 6 gives 2 * atan(6 / 45), about 15.2 degrees.
  const angle = THREE.MathUtils.radToDeg(2 * Math.atan(reach / DISTANCE));
  const camera = new THREE.PerspectiveCamera(angle, size[0] / size[1], 20, 80);
  camera.position.setFromSphericalCoords(DISTANCE, Math.PI / 2 - pitch, turn).add(vector(centre));
  camera.lookAt(vector(centre));
  camera.updateMatrixWorld();
  return camera;
}

function glowInOwnColour(shader: { fragmentShader: string }): void {
  const step = '#include <emissivemap_fragment>';
  // Takes the place of the emissive map step, so an emissive map set on this material would have
  // no effect.
  shader.fragmentShader = shader.fragmentShader.replace(
    step,
    'totalEmissiveRadiance += diffuseColor.rgb * 0.36;',
  );
}

function materialFor(finish: Finish): THREE.Material {
  const common = { vertexColors: true, side: THREE.DoubleSide };
  switch (finish) {
    case 'matte':
    case 'water':
      return new THREE.MeshLambertMaterial(common);
    case 'sheer':
      return Object.assign(new THREE.MeshLambertMaterial(common), { onBeforeCompile: glowInOwnColour });
    case 'glazed':
      return new THREE.MeshPhongMaterial({ ...common, specular: '#5a5048', shininess: 40 });
    case 'metal':
      return new THREE.MeshPhongMaterial({
        ...common,
        color: '#f0e0c0',
        specular: '#ffd070',
        shininess: 22,
        emissive: '#643600',
      });
    case 'lit':
      // Values above 1 survive in the float target, so these unlit surfaces can be brighter than
      // white.
      return new THREE.MeshBasicMaterial({ ...common, color: new THREE.Color(2.1, 2.1, 2.1) });
  }
}

function shadowLight(): THREE.DirectionalLight {
  const light = new THREE.DirectionalLight();
  light.castShadow = true;
  light.shadow.mapSize.set(1280, 1280);
  light.shadow.normalBias = 0.035;
  light.shadow.bias = -0.0006;
  // The light shines at the origin from about 25 away, so this depth range covers roughly 20 in
  // front of the origin and 17 behind it.
  Object.assign(light.shadow.camera, { left: -8.5, right: 8.5, top: 10.5, bottom: -7, near: 5, far: 42 });
  return light;
}

/** Every third pass is the low, golden sun; the others are spread over a cooler sky and give the soft shade. */
function aimLight(light: THREE.DirectionalLight, pass: number): void {
  if (pass % SUN_EVERY === 0) {
    light.position.set(-13 + Math.sin(pass) * 1.1, 14 + Math.cos(pass) * 1.1, 15);
    light.color.set('#ffdca8');
    // The sun gets 8 of the 24 passes, so 9.3 here averages out to 3.1 over the picture.
    light.intensity = 3.1 * SUN_EVERY;
    return;
  }
  const around = pass * 2.4;
  // The cosine climbs from about 0.16 at pass 1 to 0.93 at pass 23, so the light stays above the
  // horizon and acos stays in range.
  light.position.setFromSphericalCoords(25, Math.acos(0.12 + (0.85 * pass) / PASSES), around);
  light.color.set(Math.cos(around) < -0.2 ? '#ffb890' : '#c4ccff');
  light.intensity = 4.2;
}

/** Lets the water show the scene upside down, a little rippled. */
function mirrorInWater(water: THREE.Mesh, reflection: THREE.Texture, camera: THREE.Camera): void {
  const position = water.geometry.getAttribute('position');
  const onScreen = new Float32Array(position.count * 2);
  for (let index = 0; index < position.count; index++) {
    const point = new THREE.Vector3().fromBufferAttribute(position, index);
    point.x += Math.sin(point.z * 17 + Math.sin(point.x * 3) * 2) * 0.035;
    // Projects the raw vertex positions, which is right only while the water mesh has no transform
    // of its own. The result, -1 to 1, is then mapped to 0 to 1 for use as texture coordinates.
    point.project(camera);
    onScreen.set([point.x / 2 + 0.5, point.y / 2 + 0.5], index * 2);
  }
  water.geometry.setAttribute('uv', new THREE.BufferAttribute(onScreen, 2));
  const common = { vertexColors: true, side: THREE.DoubleSide };
  water.material = new THREE.MeshLambertMaterial({ ...common, emissive: '#8a9c9c', emissiveMap: reflection });
}

function reflect(renderer: THREE.WebGLRenderer, scene: THREE.Scene, camera: THREE.Camera): THREE.Texture {
  const target = new THREE.WebGLRenderTarget(600, 600);
  // Together with the shift below, this sends height y to 2 * WATER_LEVEL - y, a mirror image
  // about the water surface. Both must be undone before the real passes.
  scene.scale.y = -1;
  scene.position.y = WATER_LEVEL * 2;
  // Keeps only what lies at least 0.03 under the surface after mirroring, so the parts that really
  // stand below the water don't show in the reflection.
  renderer.clippingPlanes = [new THREE.Plane(new THREE.Vector3(0, -1, 0), WATER_LEVEL - 0.03)];
  renderer.setRenderTarget(target);
  renderer.setClearColor('#8fd0f0', 1);
  renderer.render(scene, camera);
  renderer.setClearColor('#000', 0);
  renderer.clippingPlanes = [];
  scene.scale.y = 1;
  scene.position.y = 0;
  return target.texture;
}

function sceneOf(model: Model): THREE.Scene {
  const scene = new THREE.Scene().add(new THREE.HemisphereLight('#ffe8d8', '#c07850', 0.7));
  for (const [finish, geometry] of model.merged()) {
    const mesh = new THREE.Mesh(geometry, materialFor(finish));
    // photograph finds the water again by this name.
    scene.add(Object.assign(mesh, { name: finish, castShadow: finish !== 'water', receiveShadow: true }));
  }
  return scene;
}

function placeLamps(lights: THREE.PointLight[], lamps: THREE.Vector3[], pass: number): void {
  lights.forEach((light, index) => {
    // With 5 lamps, pass 0 lights lamps 0 and 1, pass 1 lamps 2 and 3, pass 2 lamps 4 and 0. The
    // intensity grows with the number of lamps to make up for the passes each spends dark. Without
    // lamps the index is NaN, nothing is found and the light stays at 0.
    const lamp = lamps[(pass * LAMPS_PER_PASS + index) % lamps.length];
    light.intensity = lamp ? (1.1 * lamps.length) / LAMPS_PER_PASS : 0;
    if (lamp) light.position.copy(lamp);
  });
}

/** Averages many renders, each under another light and with the camera moved by less than a pixel. */
export function photograph(model: Model, view: View): HTMLCanvasElement {
  const [width, height] = view.size;
  const renderer = new THREE.WebGLRenderer({ alpha: true });
  renderer.shadowMap.enabled = true;
  renderer.shadowMap.type = THREE.BasicShadowMap;
  const camera = cameraFor(view);
  const sun = shadowLight();
  const lampLights = Array.from({ length: LAMPS_PER_PASS }, () => new THREE.PointLight('#ff9838', 0, 3, 1));
  const scene = sceneOf(model).add(sun, ...lampLights);
  aimLight(sun, 0);
  // The reflection is a single render, so the sun drops to its average strength of 3.1 for it. The
  // first pass sets it again.
  sun.intensity /= SUN_EVERY;
  const water = scene.getObjectByName('water');
  if (water instanceof THREE.Mesh) mirrorInWater(water, reflect(renderer, scene, camera), camera);

  const target = new THREE.WebGLRenderTarget(width, height, { type: THREE.FloatType });
  const exposure = new Float32Array(width * height * 4);
  const pixels = new Float32Array(exposure.length);
  renderer.setRenderTarget(target);
  for (let pass = 0; pass < PASSES; pass++) {
    aimLight(sun, pass);
    placeLamps(lampLights, model.lamps, pass);
    // The offsets stay from -0.5 up to 0.5 pixel and differ from pass to pass, which smooths the
    // edges in the mean. Pass 1 gives about 0.25 and 0.07.
    camera.setViewOffset(
      width,
      height,
      ((pass * 0.7549) % 1) - 0.5,
      ((pass * 0.5698) % 1) - 0.5,
      width,
      height,
    );
    renderer.render(scene, camera);
    renderer.readRenderTargetPixels(target, 0, 0, width, height, pixels);
    for (let index = 0; index < pixels.length; index++) exposure[index]! += pixels[index]! / PASSES;
  }
  // The pixels are already in `exposure`, so the WebGL context can be given up before developing.
  renderer.dispose();
  renderer.forceContextLoss();
  return develop(exposure, width, height);
}
