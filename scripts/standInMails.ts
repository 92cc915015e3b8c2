import type { Cloud, Mail } from '../cloud/cloud';

const links: Partial<Record<Mail['about'], string>> = {
  confirmation: 'login?account_activation=',
  password: 'reset-password?reset_password=',
};

/** The terminal is where the stand-in cloud's e-mails arrive. */
export function printMails(cloud: Cloud, page: () => string): void {
  cloud.onMail = ({ to, about, code }) => {
    const link = links[about];
    console.log(`\n  E-mail to ${to}\n  ${link ? page() + link + code : `Code: ${code}`}\n`);
  };
}
