export { ObjectFeed as default } from '../telemetry/ObjectFeed';
