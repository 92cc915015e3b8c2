/** The user doesn't let the app use the camera. */
export class CameraRefusal extends Error {}
