const under = (prefix: string, ...names: string[]) => names.map((name) => prefix + name);

/** Texts that every catalog must contain, since screens use them whatever types it has. */
export const requiredTexts: readonly string[] = [
  ...under('app.', 'emptyHiddenDevices', 'emptyHiddenPrograms', 'emptyHiddenHint', 'emptyFavorite'),
  ...under('app.', 'emptyFavoriteHint', 'emptyAttention', 'emptyAttentionDevices', 'emptyAttentionPrograms'),
  ...under('app.', 'modeOwn', 'widgetOwnCaption', 'setpointShiftHint', 'setpointShiftBefore', 'setpointShiftAfter'),
  ...under('overview.phase', 'A', 'B', 'C'),
  'app.boilerNoErrors',
  ...under('controllers.widgets.system.', 'connectedSmall', 'connectedMedium', 'noConnection'),
  ...under('controllers.widgets.circuit.', 'actual', 'target'),
  ...under('controllers.widgets.circuit.modes.short.', 'off', 'economy', 'standard', 'comfort', 'summer'),
  ...under('controllers.widgets.circuit.modes.short.', 'onRequest', 'onRequestTiny', 'schedule'),
  ...under('controllers.widgets.circuit.modes.letter.', 'economy', 'standard', 'comfort', 'schedule'),
  ...under('controllers.object.gsmState', ...'01234567'),
  ...under('controllers.object.wifiState', ...'1234567'),
];
