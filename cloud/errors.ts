interface CloudError {
  code: number;
  /** The status of the response; by default 400. */
  status?: number;
}

/** The errors of the new cabinet and of the admin service. */
export const errors = {
  invalidParameters: { code: 1001 },
  noPermission: { code: 1002, status: 403 },
  invalidName: { code: 1007 },
  invalidEmail: { code: 2001 },
  weakPassword: { code: 2003 },
  termsNotAccepted: { code: 2004 },
  noEmailChange: { code: 2006 },
  emailChangeUnderway: { code: 2008 },
  emailTaken: { code: 2009 },
  wrongPassword: { code: 3001 },
  invalidConfirmationCode: { code: 3002, status: 410 },
  wrongLogin: { code: 3004 },
  userNotFound: { code: 3005 },
  invalidKey: { code: 3007 },
  invalidToken: { code: 3009, status: 401 },
  accountUnconfirmed: { code: 3010 },
  accountNotMoved: { code: 3013 },
  emailInOldCabinet: { code: 3014 },
  streamsUnavailable: { code: 5003 },
  ownSystem: { code: 5005 },
  systemOfAnotherUser: { code: 5006 },
  invalidSerialNumber: { code: 5007 },
  unknownCommand: { code: 5008 },
  invalidData: { code: 5010 },
  objectNotFound: { code: 5011, status: 404 },
  nothingToChange: { code: 5018 },
  unknownStream: { code: 5021 },
  systemOffline: { code: 5022 },
  systemSyncing: { code: 5023 },
  tooManyWorkspaces: { code: 6001 },
  placeTaken: { code: 6002 },
  tableNotFound: { code: 6004 },
  projectNotFound: { code: 6005 },
  workspaceNotFound: { code: 6006 },
  invalidTileSize: { code: 6007 },
  projectElementNotFound: { code: 6010 },
  fileNotFound: { code: 6011 },
  noMeterReadings: { code: 7005 },
  friendExists: { code: 11001 },
  invalidFriendStatus: { code: 11002 },
  ownEmail: { code: 11004 },
  templateNotFound: { code: 13001 },
  noAccessToObject: { code: 13006 },
  reportNotFound: { code: 13011 },
  templateWithoutObjects: { code: 13012 },
  templateWithoutZones: { code: 13013 },
  zoneNotFound: { code: 13015 },
  objectNotInTemplate: { code: 13017 },
  zoneStatesOverlap: { code: 13019 },
  zoneRangesOverlap: { code: 13022 },
} satisfies Record<string, CloudError>;
export type ErrorName = keyof typeof errors;

const errorsByCode = new Map<number, CloudError>(Object.values(errors).map((error) => [error.code, error]));

export const errorOf = (error: ErrorName | number): CloudError =>
  typeof error === 'string' ? errors[error] : (errorsByCode.get(error) ?? { code: error });

/** The error codes of the old cabinet. */
export const oldErrorCodes = {
  invalidToken: 5000010001,
  wrongLogin: 5000010002,
  invalidFields: 5000010003,
  emailTaken: 5000010004,
  alreadyExists: 5000010005,
  accountUnconfirmed: 5000010011,
  notFound: 5000010012,
  malformed: 5000010013,
  viewOnly: 5000010034,
  systemTaken: 5000010087,
  accountMoved: 5000010118,
} as const;
export type OldErrorName = keyof typeof oldErrorCodes;
