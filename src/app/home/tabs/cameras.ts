export { default } from '../../../features/cameras/CamerasPage';
