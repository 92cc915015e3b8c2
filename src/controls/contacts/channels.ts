/** The ways in which a controller can reach a contact: an icon and a text key each. */
export const channels = {
  voice: { icon: 'qelvo-icon-phone-volume', text: 'Voice notifications' },
  sms: { icon: 'qelvo-icon-message-sms', text: 'SMS notifications' },
  auto_report: { icon: 'qelvo-icon-message-lines', text: 'Autoinfo notifications' },
  security_program_state: { icon: 'qelvo-icon-message-medical', text: 'SMS on security' },
} as const;

export type Channel = keyof typeof channels;

/** The channels that a controller supports, in display order. */
export const channelsOf = (supported: readonly string[]) =>
  (Object.keys(channels) as Channel[]).filter((channel) => supported.includes(channel));
