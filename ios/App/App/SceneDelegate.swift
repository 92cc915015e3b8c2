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

/// The web view, with the project's own plug-in
class PageViewController: CAPBridgeViewController {
    /// Allows both landscape orientations for wide pages, since the plug-in for screen orientation supports only one.
    /// Everything else is portrait, also during the launch, before the web view has requested it.
    override var supportedInterfaceOrientations: UIInterfaceOrientationMask {
        super.supportedInterfaceOrientations == .landscapeRight ? .landscape : .portrait
    }

    override func capacitorDidLoad() {
        bridge?.registerPluginInstance(PushTokenPlugin())
        // Reports a failed registration, since the plug-in for pushes neither lists nor removes delivered pushes before
        // it has a result. A real one comes only after the app has registered, and never without a connection.
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: nil)
        if let app = UIApplication.shared.delegate as? AppDelegate, let tap = app.firstTap {
            app.firstTap = nil
            bridge?.notificationRouter.userNotificationCenter(.current(), didReceive: tap, withCompletionHandler: {})
        }
    }
}
