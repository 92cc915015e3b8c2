import type { Cloud, Mail } from '../cloud/cloud';

const links: Partial<Record<Mail['about'], string>> = {
  confirmation: 'login?account_activation=',
  password: 'reset-password?reset_password=',
};

/** Prints the e-mails of the stand-in cloud, and the app's requests that it doesn't support. */
export function printNews(cloud: Cloud, page: () => string): void {
  cloud.onMail = ({ to, about, code }) => {
    const link = links[about];
    console.log(`\n  E-mail to ${to}\n  ${link ? page() + link + code : `Code: ${code}`}\n`);
  };
  cloud.onMissed = ({ method, path, reason }) => console.log(`  Not understood: ${method} ${path}\n  ${reason}\n`);
}
