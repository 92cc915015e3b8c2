import { texts } from '../source';

export default [
  texts('app.', {
    emailTitle: ['Смена почты', 'Change e-mail'],
    emailNew: ['Новый адрес', 'New address'],
    emailDescription: [
      'Мы отправим на него код. Входить нужно будет по новому адресу.',
      'We will send a code to it. After the change, sign in with the new address.',
    ],
    emailSend: ['Отправить код', 'Send the code'],
    emailCode: ['Код из письма', 'Code from the e-mail'],
    emailPending: ['Код отправлен на {email}', 'The code was sent to {email}'],
    emailConfirm: ['Подтвердить', 'Confirm'],
    emailResend: ['Отправить ещё раз', 'Send again'],
    emailResendIn: ['Отправить ещё раз через {seconds} с', 'Send again in {seconds} s'],
    emailOther: ['Указать другой адрес', 'Use another address'],
    emailChanged: ['Почта изменена', 'The e-mail was changed'],
    sessionsTitle: ['Активные сеансы', 'Active sessions'],
    sessionsDescription: [
      'Устройства, на которых открыт ваш аккаунт. Незнакомый сеанс лучше завершить.',
      'Devices that are signed in to your account. End any session that is not yours.',
    ],
    sessionsEmpty: ['Других сеансов нет', 'There are no other sessions'],
    sessionsFailed: ['Не удалось загрузить сеансы', 'Could not load the sessions'],
    sessionsEndOthers: ['Завершить остальные', 'End all others'],
    sessionsEndOthersTitle: ['Завершить остальные сеансы?', 'End all other sessions?'],
    sessionsEndOthersDescription: [
      'На других устройствах нужно будет войти заново.',
      'Other devices will have to sign in again.',
    ],
    sessionsEndedOthers: ['Остальные сеансы завершены', 'All other sessions have ended'],
    sessionEnd: ['Завершить сеанс', 'End the session'],
    sessionClosed: ['Сеанс завершён', 'The session has ended'],
    sessionCurrent: ['Это устройство', 'This device'],
    sessionUnknown: ['Неизвестное устройство', 'Unknown device'],
    sessionInstaller: ['Монтажник {name}', 'Installer {name}'],
    sessionInstallerUnknown: ['Монтажник', 'Installer'],
  }),
];
