// The import rules of the project. A file may import from its own layer and from those below it. Type imports have to
// follow only this rule, since they cost nothing at run time. An `import()` may also load a page of another screen
// folder, since pages are loaded when they open.
import path from 'node:path';

/** From bottom to top. "screens" stands for the folders in `screenFolders`. */
const layers = ['platform', 'core', 'ui', 'controls', 'screens', 'app'];
const screenFolders = ['features', 'old'];
/** The layers inside core, from bottom to top. */
const coreLayers = [
  ['appVersion', 'json', 'turns', 'loading', 'taskRunner', 'bound', 'notices', 'log', 'settings', 'texts', 'model'],
  ['api', 'catalog'],
  ['auth', 'realtime'],
  ['objects'],
  ['lists', 'catalog/binding'],
  ['board', 'charts', 'sharing', 'projects', 'migration'],
  ['menuCondition', 'app', 'hub'],
];
/** Besides app, the only shared files that may import from "old" folders, which will be deleted with the old cabinet. */
const oldCabinetBridges = ['core/hub.ts', 'core/objects/objectStore.ts'];
const openToCatalog = ['json', 'turns', 'log', 'texts', 'model', 'catalog'];
const openToUi = ['json', 'texts', 'turns', 'taskRunner', 'bound'];

/** Where a file belongs: its layer, its part of that layer, and the numbers of both layers. */
export function placeOf(file) {
  const parts = file.split(`${path.sep}src${path.sep}`).pop().split(path.sep);
  const top = parts[0];
  const inside = parts[1]?.replace(/\.\w+$/, '');
  const isOld = parts.slice(0, -1).includes('old');
  const layer = screenFolders.includes(top) ? 'screens' : top;
  const part = inside === 'catalog' && parts[2] === 'binding' ? 'catalog/binding' : inside;
  return {
    layer,
    level: layers.indexOf(layer),
    screen: `${top}/${inside}`,
    isOld,
    mayUseOld: isOld || top === 'app' || oldCabinetBridges.includes(parts.join('/')),
    part,
    name: parts.at(-1),
    coreLevel: coreLayers.findIndex((names) => names.includes(part)),
  };
}

const upwardsMessage = (from, to) =>
  `${from} must not import from ${to}, which is a higher layer. Move the code down, or pass it in from above.`;

/** Explains why an import is forbidden, and what to do instead. Undefined if it is allowed. */
export function whyForbidden(from, to, { isLazy = false, isType = false } = {}) {
  if (from.level < 0 || to.level < 0) return undefined;
  if (to.isOld && !from.mayUseOld)
    return `Only app, ${oldCabinetBridges.join(', ')} and other "old" folders may import from "old" folders.`;
  if (isType) return to.level > from.level ? upwardsMessage(from.layer, to.layer) : undefined;
  // The files show*.ts and visit.ts of controls open the pages that all screens need.
  if (isLazy && from.layer === 'controls' && /^(show[A-Z]|visit\.)/.test(from.name)) return undefined;
  if (!isLazy && from.layer === 'screens' && to.layer === 'screens' && from.screen !== to.screen)
    return `${from.screen} must not import from ${to.screen}. Open its page through the navigator, with a lazy import().`;
  if (to.level > from.level) return upwardsMessage(from.layer, to.layer);
  if (from.layer === 'ui' && to.layer === 'core' && !openToUi.includes(to.part))
    return `ui may import only ${openToUi.join(', ')} from core. Pass other values in as props.`;
  return from.layer === 'core' && to.layer === 'core' ? whyForbiddenInCore(from, to) : undefined;
}

/** Explains why an import between two folders of core is forbidden. Undefined if it is allowed. */
function whyForbiddenInCore(from, to) {
  if (from.part === to.part) return undefined;
  for (const { part, coreLevel } of [from, to])
    if (coreLevel < 0) return `core/${part} has no layer yet. Add it to "coreLayers" in lint/layers.js.`;
  if (from.part === 'catalog' && !openToCatalog.includes(to.part))
    return `core/catalog may import only ${openToCatalog.join(', ')} from core. Move the code to core/catalog/binding.`;
  if (to.coreLevel > from.coreLevel) return upwardsMessage(`core/${from.part}`, `core/${to.part}`);
  return undefined;
}

const importsFollowLayers = {
  create(context) {
    const file = context.filename;
    if (!file.includes(`${path.sep}src${path.sep}`) || /\.test\.tsx?$/.test(file)) return {};
    const from = placeOf(file);
    const check = (node, source, kind) => {
      if (typeof source !== 'string' || !source.startsWith('.')) return;
      const target = path.resolve(path.dirname(file), source);
      if (!target.includes(`${path.sep}src${path.sep}`)) return;
      const message = whyForbidden(from, placeOf(target), kind);
      if (message) context.report({ node, message });
    };
    const isType = (node) =>
      node.importKind === 'type' ||
      (node.specifiers?.length > 0 && node.specifiers.every((specifier) => specifier.importKind === 'type'));
    return {
      ImportDeclaration: (node) => check(node, node.source.value, { isType: isType(node) }),
      ExportNamedDeclaration: (node) =>
        node.source && check(node, node.source.value, { isType: node.exportKind === 'type' }),
      ExportAllDeclaration: (node) => check(node, node.source.value),
      ImportExpression: (node) => check(node, node.source.value, { isLazy: true }),
    };
  },
};

const noReactInCore = {
  create(context) {
    if (!/[\\/]src[\\/](core|platform)[\\/]/.test(context.filename)) return {};
    return {
      ImportDeclaration(node) {
        if (/^(react|react-dom|mobx-react-lite|react-aria-components)(\/|$)/.test(node.source.value))
          context.report({ node, message: 'core and platform must not import React. Move the view to ui or above.' });
      },
    };
  },
};

const readsCloudJson =
  /[\\/]src[\\/]core[\\/](api|realtime|lists|objects|board|charts|sharing|projects|migration)[\\/]/;

const parseCloudJsonOnly = {
  create(context) {
    if (!readsCloudJson.test(context.filename)) return {};
    return {
      MemberExpression(node) {
        if (node.object.name === 'JSON' && node.property.name === 'parse')
          context.report({
            node,
            message: 'JSON.parse loses the order in which the cloud sends the entries of a map. Use parseCloudJson.',
          });
      },
    };
  },
};

const iconShapesInOneFile = {
  create(context) {
    if (/[\\/]src[\\/]ui[\\/]icons[\\/]shapes\.ts$/.test(context.filename)) return {};
    return {
      ImportDeclaration(node) {
        if (node.source.value === '@mdi/js')
          context.report({
            node,
            message:
              'Only ui/icons/shapes.ts may import @mdi/js, so that the first page stays small. Add the icon there.',
          });
      },
    };
  },
};

export default {
  meta: { name: 'project' },
  rules: {
    layers: importsFollowLayers,
    'no-react-in-core': noReactInCore,
    'cloud-json': parseCloudJsonOnly,
    'icon-shapes': iconShapesInOneFile,
  },
};
