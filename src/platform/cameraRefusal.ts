/** The user hasn't allowed the app to use the camera. */
export class CameraRefusal extends Error {}
