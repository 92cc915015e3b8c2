/** For generating the native projects. The id has to stay that of the published app, else its stored data is out of reach. */
export default {
  appId: 'com.qelvocontrol.app',
  appName: 'QelvoControl',
  webDir: 'dist',
  ios: { preferredContentMode: 'mobile' },
  plugins: { SplashScreen: { launchAutoHide: false } },
};
