// Who may import whom. Folders stand in layers, and a file takes nothing from those above its own. All further rules are
// for values alone: a type costs nothing and ties nobody down.
// `import()` may reach a screen of another folder, since each screen is loaded when it is opened.
import path from 'node:path';

const houses = ['platform', 'core', 'ui', 'controls', 'screens', 'app'];
const screens = ['features', 'old'];
const floors = [
  ['appVersion', 'json', 'turns', 'loading', 'work', 'bound', 'notices', 'log', 'settings', 'texts', 'model'],
  ['api', 'catalog'],
  ['auth', 'realtime'],
  ['objects'],
  ['lists', 'catalog/binding'],
  ['board', 'charts', 'sharing', 'projects', 'migration'],
  ['menuCondition', 'app', 'hub'],
];
const openToCatalog = ['json', 'turns', 'log', 'texts', 'model', 'catalog'];
const openToUi = ['json', 'texts', 'turns', 'work', 'bound'];

export function place(file) {
  const parts = file.split(`${path.sep}src${path.sep}`).pop().split(path.sep);
  const top = parts[0];
  const inside = parts[1]?.replace(/\.\w+$/, '');
  const house = screens.includes(top) ? 'screens' : top;
  const screen = `${top}/${inside}`;
  const part = inside === 'catalog' && parts[2] === 'binding' ? 'catalog/binding' : inside;
  return {
    house,
    level: houses.indexOf(house),
    screen,
    isOld: top !== 'core' && parts.slice(0, -1).includes('old'),
    part,
    floor: floors.findIndex((names) => names.includes(part)),
  };
}

export function whyForbidden(from, to, { isLazy = false, isType = false } = {}) {
  if (from.level < 0 || to.level < 0) return undefined;
  if (isType) return to.level > from.level ? `${from.house} stands below ${to.house}` : undefined;
  if (from.house === 'screens' && to.house === 'screens' && from.screen !== to.screen && !isLazy)
    return `${from.screen} opens ${to.screen} through the navigator, by a lazy import`;
  if (to.isOld && !from.isOld && from.house !== 'app' && !isLazy)
    return 'folders "old" go with the old cabinet: only they and app take from them, others open their pages lazily';
  // What every screen opens is opened by one file below the screens.
  if (isLazy && from.house === 'controls' && /^(show[A-Z]|visit$)/.test(from.part)) return undefined;
  if (to.level > from.level) return `${from.house} stands below ${to.house}`;
  if (from.house === 'ui' && to.house === 'core' && !openToUi.includes(to.part))
    return `ui knows only ${openToUi.join(', ')} of core`;
  if (from.house !== 'core' || to.house !== 'core' || from.part === to.part) return undefined;
  for (const { part, floor } of [from, to]) if (floor < 0) return `name core/${part} in the floors of lint/house.js`;
  if (from.part === 'catalog' && !openToCatalog.includes(to.part))
    return `the catalog knows only ${openToCatalog.join(', ')}`;
  if (to.floor > from.floor) return `core/${from.part} stands below core/${to.part}`;
  return undefined;
}

const layers = {
  create(context) {
    const file = context.filename;
    if (!file.includes(`${path.sep}src${path.sep}`) || /\.test\.tsx?$/.test(file)) return {};
    const from = place(file);
    const check = (node, source, kind) => {
      if (typeof source !== 'string' || !source.startsWith('.')) return;
      const target = path.resolve(path.dirname(file), source);
      if (!target.includes(`${path.sep}src${path.sep}`)) return;
      const why = whyForbidden(from, place(target), kind);
      if (why) context.report({ node, message: `${why}: ${source}` });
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
          context.report({ node, message: 'core and platform know no views' });
      },
    };
  },
};

const hearsCloud = /[\\/]src[\\/]core[\\/](api|realtime|lists|objects|board|charts|sharing|projects|migration)[\\/]/;

const decodesCloudJson = {
  create(context) {
    if (!hearsCloud.test(context.filename)) return {};
    return {
      MemberExpression(node) {
        if (node.object.name === 'JSON' && node.property.name === 'parse')
          context.report({ node, message: 'the cloud orders its maps: use parseCloudJson' });
      },
    };
  },
};

const shapesInOneFile = {
  create(context) {
    if (/[\\/]src[\\/]ui[\\/]icons[\\/]shapes\.ts$/.test(context.filename)) return {};
    return {
      ImportDeclaration(node) {
        if (node.source.value === '@mdi/js')
          context.report({
            node,
            message: 'shapes come with ui/icons/shapes alone, else they load with the first page',
          });
      },
    };
  },
};

export default {
  meta: { name: 'house' },
  rules: {
    layers,
    'no-react-in-core': noReactInCore,
    'cloud-json': decodesCloudJson,
    'shapes-in-one-file': shapesInOneFile,
  },
};
