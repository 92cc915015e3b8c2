import { Window } from 'happy-dom';
import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { dependencies } from '../package.json';

const read = (file: string) => readFileSync(new URL(`../${file}`, import.meta.url), 'utf8');
const namesIn = (file: string, name: RegExp) => [
  ...new Set(Array.from(read(file).matchAll(name), ([, text]) => text!)),
];

const plugins = Object.keys(dependencies).filter(
  (name) => 'capacitor' in JSON.parse(read(`node_modules/${name}/package.json`)),
);

test.each([
  ['android', 'android/capacitor.settings.gradle'],
  ['ios', 'ios/App/Podfile'],
])('the project %s has the plug-ins of package.json; if not, "npx @capacitor/cli@8 sync" helps', (phone, file) => {
  const listedPlugins = namesIn(file, /node_modules\/((?:@[\w-]+\/)?[\w-]+)/g);
  expect(listedPlugins.toSorted()).toEqual([`@capacitor/${phone}`, ...plugins].toSorted());
});

/** The files under version control, without generated ones. Empty if git can't list them, as in an exported copy. */
const files = ownFiles();

function ownFiles(): string[] {
  try {
    const options = { encoding: 'utf8', stdio: 'pipe' } as const;
    // Allows another user's repository: its tests run anyway.
    const list = ['-c', 'safe.directory=*', 'ls-files', 'android', 'ios'];
    return execFileSync('git', list, options).split('\n').filter(Boolean);
  } catch {
    return [];
  }
}

test.skipIf(!files.length)('the XML files and property lists of the phone projects are well-formed', () => {
  const { DOMParser } = new Window();
  const isBroken = (file: string) =>
    new DOMParser().parseFromString(read(file), 'application/xml').querySelector('parsererror');
  const lists = files.filter((file) => /\.(xml|plist|storyboard|entitlements|xcprivacy)$/.test(file));
  expect(lists).toContain('ios/App/App/Info.plist');
  expect(lists.filter(isBroken)).toEqual([]);
});

test.each(['minSdkVersion', 'compileSdkVersion'])('no plug-in asks the Android project for a newer %s', (name) => {
  const [ownVersion] = namesIn('android/variables.gradle', new RegExp(`${name} = (\\d+)`, 'g'));
  const scripts = plugins
    .map((plugin) => `node_modules/${plugin}/android/build.gradle`)
    .filter((file) => existsSync(file));
  const requiredVersions = scripts.flatMap((file) => namesIn(file, new RegExp(`${name} : (\\d+)`, 'g')));
  expect(requiredVersions.length).toBeGreaterThan(10);
  expect(Number(ownVersion)).toBeGreaterThanOrEqual(Math.max(...requiredVersions.map(Number)));
});

test.skipIf(!files.length)('Xcode finds each file that its project names, and builds all code beside them', () => {
  const project = 'ios/App/App.xcodeproj/project.pbxproj';
  const comesLater = /^(Pods\/.*|public|config\.xml|capacitor\.config\.json|GoogleService-Info\.plist)$/;
  const namedFiles = namesIn(project, / path = "?([^";]+)"?; sourceTree = "<group>"/g).filter(
    (name) => !comesLater.test(name),
  );
  expect(namedFiles.filter((name) => !files.some((file) => `${file}/`.includes(`/${name}/`)))).toEqual([]);
  const appFiles = files.flatMap((file) => /^ios\/App\/App\/(.+?\.xcassets|.+)/.exec(file)?.[1] ?? []);
  expect(appFiles.filter((name) => !namedFiles.includes(name) && !comesLater.test(name))).toEqual([]);
  const code = appFiles.filter((name) => name.endsWith('.swift'));
  expect(namesIn(project, /\/\* (\S+) in Sources \*\/,/g)).toEqual(expect.arrayContaining(code));
});

test('iOS has a text in both languages for each permission that a plug-in asks for', () => {
  const texts = namesIn('ios/App/App/Info.plist', /<key>(NS\w+UsageDescription)<\/key>\s*<string>[^<]/g);
  expect(namesIn('ios/App/App/ru.lproj/InfoPlist.strings', /^(NS\w+UsageDescription) = ".+";$/gm)).toEqual(texts);
  // READMEs name either the key of the text or its title in Xcode.
  const textKeyOrTitle = /(NS\w+UsageDescription|Privacy - [\w ]+ Usage Description)/g;
  const requestedTexts = plugins.flatMap((name) => namesIn(`node_modules/${name}/README.md`, textKeyOrTitle));
  const plain = (name: string) => name.replace('Privacy - ', 'NS').replaceAll(' ', '').toLowerCase();
  expect(texts.map(plain)).toEqual(expect.arrayContaining(requestedTexts.map(plain)));
  expect(requestedTexts).toContain('NSFaceIDUsageDescription');
});
