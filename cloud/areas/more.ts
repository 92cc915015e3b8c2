import { perAccount } from '../accounts';
import { refuseOld } from '../answers';
import type { Cloud } from '../cloud';
import { isEmail } from '../credentials';
import { clip } from '../media';
import { smallPdf } from '../smallPdf';

/**
 * Fixed, so a manual has the same `last-modified` at each download.
 */
const manualDate = 'Wed, 04 Mar 2026 09:00:00 GMT';

/** Titles of the external pages. */
const pages: Readonly<Record<string, string>> = {
  site: 'The maker of your house’s control',
  help: 'Questions and answers',
  privacy: 'What happens to your data',
  products: 'Controllers, sensors and relays',
  store: 'The app in the store',
  package: 'The app as a file',
  telegram: 'Support, by Telegram',
  whatsapp: 'Support, by WhatsApp',
  'telegram-sales': 'Sales, by Telegram',
  'whatsapp-sales': 'Sales, by WhatsApp',
  'telegram-bot': 'Notifications, by Telegram',
  'video-ext': 'Film: connecting an extension',
  'video-radio': 'Film: connecting radio devices',
  'video-keys': 'Film: connecting keys',
  'shop-cr123a': 'Batteries CR123A',
  'shop-thermostat': 'Wall thermostats',
};

/**
 * Names as they appear in the path, with their differing use of capitals. All of them lead to the
 * same document.
 */
const manuals = [
  'polnoe_rukovodstvo_qelvocontrol_Raraz.pdf',
  'polnoe_rukovodstvo_qelvocontrol_4_0.pdf',
  'Polnoe_rukovodstvo_QelvoControl_3.3.pdf',
  'Polnoe_rukovodstvo_QelvoControl_3.2.pdf',
  'Polnoe_rukovodstvo_QelvoControl_3.1.pdf',
];

/** Routes for the tab "More": the profile, tariffs, links, API keys, and the maker's files. */
export function more(cloud: Cloud) {
  profile(cloud);
  apiKeys(cloud);
  stories(cloud);

  cloud.oldCabinet('GET v1/billing/get_billing_page_data', [], () => ({
    rates: {
      1: { name: 'Basic', price: 0, history: 7 },
      2: { name: 'Premium', price: 150, history: 365 },
    },
    current_rate: 1,
    active_until: '31.03.2027',
  }));
  cloud.oldCabinet('GET v1/telegram/link', [], ({ request, user }) => ({
    link: `${fileServerOf(request)}/pages/telegram-bot?start=${user.id}`,
  }));
  // Checks only the form: 8 to 128 letters, digits, underscores or hyphens. 'abc' is malformed
  // because it is too short.
  cloud.oldCabinet('v1/qr/accept', ['id'], ({ params: { id } }) =>
    typeof id === 'string' && /^[\w-]{8,128}$/.test(id) ? {} : refuseOld('malformed'),
  );

  // Read at each request, so a change of `cloud.appVersion` shows in the next answer.
  cloud.file('download/appVersion.txt', () => new Response(`${cloud.appVersion}\n`));
  // Built once, when the routes are added, and shared by all the names below.
  const manual = smallPdf([
    [
      'User manual',
      'Your house answers to this app.',
      '',
      '1. The dashboard',
      '2. Heating',
      '3. When something is wrong',
    ],
    ['1. The dashboard', 'A tile shows how an object is.', 'Tap it to see more, hold it to move it.'],
    ['2. Heating', 'Choose a mode for each circuit:', 'economy, standard or comfort.'],
    ['3. When something is wrong', 'Look under "Attention" first.', 'Then write to the support: "More", "Support".'],
  ]);
  for (const name of manuals)
    cloud.file(
      `download/${name}`,
      () => new Response(manual, { headers: { 'content-type': 'application/pdf', 'last-modified': manualDate } }),
    );
  // A site's articles lie below its first page.
  for (const path of ['pages/:name', 'pages/:name/:part', 'pages/:name/:part/:article'])
    cloud.file(path, ({ names: { name = '' } }) => {
      // Only the first part of the path counts: `pages/help/a/b` shows the same page as
      // `pages/help`, and an unknown first part gives 404 at any depth.
      const title = pages[name];
      return title ? pageWith(title) : new Response('Not found', { status: 404 });
    });
}

/**
 * `body` and `p` are left open, which HTML permits: the browser closes them at the end of the
 * text.
 */
const pageWith = (title: string) =>
  new Response(
    `<!doctype html><meta name="viewport" content="width=device-width"><title>${title}</title>` +
      `<body style="font: 18px/1.4 sans-serif; margin: 2em"><h1>${title}</h1><p>This page stands for one outside the app.`,
    { headers: { 'content-type': 'text/html; charset=utf-8' } },
  );

/** The file server's address, on the port of the request. */
const fileServerOf = ({ url }: Request) => new URL(url).origin.replace(/\/\/(static|api)\./, '//static.');

function profile(cloud: Cloud) {
  // The name starts as the part of the email before the @, and later changes of the email don't
  // affect it. The email itself isn't kept here but in the account.
  const profileOf = perAccount(({ email }) => ({ name: email.split('@')[0]!, phone: '+79001234567' }));
  cloud.oldCabinet('user/get_settings', [], ({ user }) => ({
    ...profileOf(user),
    email: user.email,
    user_number: 12_345_000 + user.id,
  }));
  cloud.oldCabinet('user/change_settings', ({ user, params }) => {
    // Takes `token` out without using it, so that only names which this route doesn't know remain
    // in `unknownParams`.
    const { token: _, email, name, phone, ...unknownParams } = params;
    // All three values must come as text, even if only one of them is new.
    const isValid =
      [email, name, phone].every((value) => typeof value === 'string') && !Object.keys(unknownParams).length;
    if (!isValid || !isEmail(email)) return refuseOld('malformed');
    // The user's own address doesn't count as taken, so a profile can be saved with its email
    // unchanged.
    if (cloud.accounts.some((other) => other !== user && other.email === email)) return refuseOld('alreadyExists');
    user.email = email;
    // Changes the kept object in place, the same one that `user/get_settings` reads. By now all
    // checks have passed, so email, name and phone change together or not at all.
    Object.assign(profileOf(user), { name, phone });
    return {};
  });
}

/** One API key for each account, with which other programs can use the cloud. */
function apiKeys(cloud: Cloud) {
  // A missing `token` means that the account has no key, either because none was made or because
  // it was deleted.
  const keyOf = perAccount((): { token?: string } => ({}));
  const path = 'v1/integration/token';
  cloud.oldCabinet(`GET ${path}`, [], ({ user }) => ({ exists: keyOf(user).token !== undefined }));
  // Replaces a former key. The text of the key is given only in this answer, as GET tells just
  // whether there is one. A UUID without its four hyphens leaves 32 hexadecimal digits.
  cloud.oldCabinet(path, [], ({ user }) => ({ token: (keyOf(user).token = crypto.randomUUID().replaceAll('-', '')) }));
  cloud.oldCabinet(`DELETE ${path}`, [], ({ user }) => {
    delete keyOf(user).token;
    return {};
  });
}

/**
 * Puts the shapes on a sky whose first colour is at the top and whose second is at the bottom;
 * x2="0" and y2="1" turn the gradient, which would otherwise run from left to right. `shapes` is
 * SVG markup, placed in a view of 390 by 844.
 */
const storyPicture = (colours: readonly [string, string], shapes: string) =>
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 390 844"><defs><linearGradient id="sky" x2="0" y2="1">' +
  `<stop stop-color="${colours[0]}"/><stop offset="1" stop-color="${colours[1]}"/></linearGradient></defs>` +
  `<rect width="390" height="844" fill="url(#sky)"/>${shapes}</svg>`;
const houseShape =
  '<path d="M95 520v-130l100-85 100 85v130z" fill="#fff" opacity=".92"/><path d="M165 520v-70h60v70z" fill="#b45309"/>';
/**
 * Spreads the flakes over three heights: `at % 3` gives 0, 1, 2, 0, 1, so `cy` is 140, 193, 246,
 * 140, 193.
 */
const snowShape = [60, 130, 210, 290, 340]
  .map((x, at) => `<circle cx="${x}" cy="${140 + 53 * (at % 3)}" r="7" fill="#fff"/>`)
  .join('');
/**
 * Keyed by the last part of the path, ending included. The stories below name these files in their
 * links, so a renamed key must change there too.
 */
const storyPictures: Readonly<Record<string, string>> = {
  'winter.svg': storyPicture(['#1e3a8a', '#93c5fd'], houseShape + snowShape),
  'warm.svg': storyPicture(['#9a3412', '#fdba74'], houseShape),
  'water.svg': storyPicture(
    ['#0f766e', '#99f6e4'],
    '<path d="M195 260c60 90 90 130 90 180a90 90 0 0 1-180 0c0-50 30-90 90-180z" fill="#fff"/>',
  ),
};

/** Two sample stories, one in each of the two formats. */
function stories(cloud: Cloud) {
  // Both names give the same list. The ids become part of the addresses, so an id added here also
  // needs its `about-` route.
  for (const name of ['stories', 'stories_test'])
    cloud.file(`download/stories/${name}.json`, ({ request }) =>
      ['winter', 'water'].map((id) => ({
        id,
        description_pat: `${fileServerOf(request)}/download/stories/about-${id}.json`,
      })),
    );
  cloud.file('download/stories/about-winter.json', ({ request }) => {
    const files = fileServerOf(request);
    // Takes the name of a picture without its ending: 'warm' leads to `warm.svg`.
    const card = (image: string) => ({
      image: `${files}/download/stories/${image}.svg`,
      link_link: `${files}/pages/help`,
      link_text: 'How it works',
    });
    return {
      header: 'Ready for winter',
      circle_img_link: `${files}/download/stories/winter.svg`,
      cards: [card('winter'), card('warm')],
    };
  });
  // In this format the story has one link for all its pictures and films, whereas in the other
  // each card has its own.
  cloud.file('download/stories/about-water.json', ({ request }) => {
    const files = fileServerOf(request);
    return {
      header: 'A leak is found at night',
      circle_img_link: `${files}/download/stories/water.svg`,
      card_img_link_list: [`${files}/download/stories/water.svg`, `${files}/download/stories/water.mp4`],
      link: `${files}/pages/products`,
      link_text: 'Leak sensors',
    };
  });
  cloud.file('download/stories/water.mp4', () => new Response(clip, { headers: { 'content-type': 'video/mp4' } }));
  // Looks up the remaining names in `storyPictures`; one that isn't there gives 404.
  cloud.file('download/stories/:name', ({ names: { name = '' } }) => {
    const picture = storyPictures[name];
    return picture
      ? new Response(picture, { headers: { 'content-type': 'image/svg+xml' } })
      : new Response('Not found', { status: 404 });
  });
}
