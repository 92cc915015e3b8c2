/** For generating the native projects. The id has to stay that of the published app, else its stored data is out of reach. */
export default {
  appId: 'com.qelvocontrol.app',
  appName: 'QelvoControl',
  webDir: 'dist',
  ios: { preferredContentMode: 'mobile' },
  plugins: {
    SplashScreen: { launchAutoHide: false },
    // What comes while the app is in front, it shows itself.
    PushNotifications: { presentationOptions: [] },
    LocalNotifications: { smallIcon: 'ic_stat_notification' },
  },
};
