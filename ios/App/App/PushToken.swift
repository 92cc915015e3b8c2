import Capacitor
import FirebaseMessaging

/// What Firebase calls this phone; the plug-in for pushes leaves it alive when an account signs out.
@objc(PushTokenPlugin)
class PushTokenPlugin: CAPPlugin, CAPBridgedPlugin {
    let identifier = "PushTokenPlugin"
    let jsName = "PushToken"
    let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "delete", returnType: CAPPluginReturnPromise)
    ]

    @objc func delete(_ call: CAPPluginCall) {
        // Without a connection Firebase still forgets it on the phone, which gets a new one with the next registration.
        Messaging.messaging().deleteToken { _ in call.resolve() }
    }
}
