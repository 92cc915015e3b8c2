import UIKit
import Capacitor
import UserNotifications

class SceneDelegate: UIResponder, UIWindowSceneDelegate {
    var window: UIWindow?

    func scene(_ scene: UIScene, willConnectTo session: UISceneSession, options connectionOptions: UIScene.ConnectionOptions) {
        guard let windowScene = scene as? UIWindowScene else { return }

        window = UIWindow(windowScene: windowScene)
        window?.rootViewController = PageViewController()
        window?.makeKeyAndVisible()

        SceneDelegateProxy.shared.scene(scene, willConnectTo: session, options: connectionOptions)
    }

    func scene(_ scene: UIScene, openURLContexts URLContexts: Set<UIOpenURLContext>) {
        SceneDelegateProxy.shared.scene(scene, openURLContexts: URLContexts)
    }

    func scene(_ scene: UIScene, continue userActivity: NSUserActivity) {
        SceneDelegateProxy.shared.scene(scene, continue: userActivity)
    }
}

/// The app's page, with the plug-in that is the project's own
class PageViewController: CAPBridgeViewController {
    /// The plug-in that turns the screen for wide pages knows one side only; the phone may be held on either.
    /// All else stands upright, also while the app starts and the page hasn't asked for it yet.
    override var supportedInterfaceOrientations: UIInterfaceOrientationMask {
        super.supportedInterfaceOrientations == .landscapeRight ? .landscape : .portrait
    }

    override func capacitorDidLoad() {
        bridge?.registerPluginInstance(PushTokenPlugin())
        // Until it has heard of some registration, the plug-in for pushes neither lists nor removes those on the screen.
        // The first answer comes after the app has asked, and without a connection none does.
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: nil)
        if let app = UIApplication.shared.delegate as? AppDelegate, let tap = app.firstTap {
            app.firstTap = nil
            bridge?.notificationRouter.userNotificationCenter(.current(), didReceive: tap, withCompletionHandler: {})
        }
    }
}
