import Capacitor
import FirebaseMessaging

/// Deletes the phone's Firebase token, which the plug-in for pushes keeps when an account signs out.
@objc(PushTokenPlugin)
class PushTokenPlugin: CAPPlugin, CAPBridgedPlugin {
    let identifier = "PushTokenPlugin"
    let jsName = "PushToken"
    let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "delete", returnType: CAPPluginReturnPromise)
    ]

    @objc func delete(_ call: CAPPluginCall) {
        // Without a connection, Firebase still deletes the token locally. The next registration creates a new one.
        Messaging.messaging().deleteToken { _ in call.resolve() }
    }
}
