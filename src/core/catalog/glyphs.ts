/** The names of the object icons that this version of the app can draw, without their prefix "qci-". */
export const glyphs: ReadonlySet<string> = new Set(
  `
  access adapter-0-10v adapter-pwm add all-analog-sensors all-boilers all-discrete-sensors all-systems analytics
  attention battery battery-level-1 battery-level-2 battery-level-3 battery-level-4 boiler-adapter-ard
  boiler-adapter-bsb boiler-adapter-can boiler-adapter-ebs boiler-adapter-ems boiler-adapter-kit boiler-adapter-lem
  boiler-adapter-nav boiler-adapter-otm boiler-adapter-rin calls-sms carbon-monoxide-sensor cloud cloud-connected
  cloud-control cloud-disconnected components contact-sensor-splitter-8 cube current-loop-sensor-0-20ma
  current-loop-sensor-4-20ma current-sensor date-time device-power-sensor door-sensor electricity-meter-1-phase
  electricity-meter-3-phase equipment equipment-delete equipment-in-program error eye-closed eye-open favorite
  filter-category filter-connections filter-status flat-list friends gas-sensor gsm-no-signal gsm-roaming-1
  gsm-roaming-2 gsm-roaming-3 gsm-roaming-4 gsm-signal-1 gsm-signal-2 gsm-signal-3 gsm-signal-4
  heating-circuit-boiler heating-circuit-dhw heating-circuit-direct heating-circuit-mixer help hidden hierarchy-list
  humidity-sensor icon-template indication-sound info insert-above insert-below insert-left insert-right installer
  interface-adapters interface-color interface-sun internet-available internet-unavailable journals leak-sensor
  liquid-level-sensor list-reorder-toggle local-web lock logout lora-adapter mains-sensor manual-control menu-width
  message meters mixer-block-0-10v mixer-block-high-voltage mixers modbus monitoring monitoring-system-3-0
  monitoring-system-3-1 monitoring-system-3-2 monitoring-system-3-3 monitoring-system-4-0 monitoring-system-pro
  monitoring-system-varno monitoring-system-vireo monitoring-system-vudez motion-sensor notifications phonebook
  photo-camera power-sensor pressure-sensor profile profile-integrations profile-language-region profile-settings
  program-heating-multi program-heating-single program-notification program-schedule program-security
  program-sensor-reaction programs programs-2 projects radio-key-fob radio-no-signal radio-signal-1 radio-signal-2
  radio-signal-3 radio-signal-4 relay relay-block resistance-sensor search settings settings-2 shared-with-someone
  shared-with-us sidebar sliders smoke-sensor socket socket-block splitter stages system tasks temperature-sensor
  templates thermostat touch-memory universal-adapter universal-block universal-contact-sensor
  universal-measurement-blocks update-service valve voltage-sensor voltage-sensor-pm1v warning-triangle water-meter
  wide-sidebar widget-rename widgets wifi-no-signal wifi-signal-1 wifi-signal-2 wifi-signal-3 wifi-signal-4 workflow
`
    .trim()
    .split(/\s+/),
);
