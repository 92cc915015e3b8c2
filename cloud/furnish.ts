import type { JsonMap } from '../src/core/json/json';

const permission = { permission: 3, sharing: 0 };

/** What a new home holds: three controllers, the devices on them, and a heating programme with its circuits. */
export function furnish(): JsonMap[] {
  let order = 0;
  const object = (id: number, type: number, name: string, more: JsonMap): JsonMap => ({
    id,
    type,
    name,
    customization: null,
    order: order++,
    hidden: false,
    favorite: false,
    access: { ...permission },
    blocked: false,
    links: {},
    used_in_program: false,
    network: null,
    power: null,
    serial_number: null,
    parent_id: null,
    dashboard: {},
    settings: {},
    store: null,
    versions: null,
    ...more,
  });
  const controller = (id: number, name: string, serial: string, more: JsonMap = {}) =>
    object(id, 0x1001001 + 5, name, {
      system_id: id,
      serial_number: serial,
      state: { status: 3 },
      versions: { main: { software: 'QelvoControl 4.0' } },
      network: {
        wifi: { state: 0, level: { bars: 3 } },
        gsm: { state: 0, level: { bars: 4 }, name: 'Operator', last_message: 'Balance 150' },
      },
      dashboard: { memory: { heating: 12 } },
      settings: { link: { priority: 0 }, users: [] },
      ...more,
    });
  const on =
    (system: number) =>
    (id: number, type: number, name: string, state: JsonMap, more: JsonMap = {}) =>
      object(id, type, name, {
        system_id: system,
        parent_id: system,
        connection: { port: 1, address: id % 100, channel: 1 },
        state,
        ...more,
      });
  const house = on(412);
  const greenhouse = on(97);
  const garage = on(230);
  const boundaries = { notifications: { min: 5, max: 35 } };
  const circuit = (id: number, type: number, name: string, actual: number) =>
    object(id, type, name, {
      system_id: 412,
      parent_id: 640,
      state: { status: 38 },
      dashboard: {
        actual,
        setpoint: { value: 21, temporary: { delta: 0, value: 21 } },
        mode: { global: 2, current: 2 },
        heating: true,
        coolant: { circulation: true },
      },
      settings: {
        global: { mode: 0 },
        economy: { setpoint: { type: 0, value: 18 } },
        standard: { setpoint: { type: 0, value: 21 } },
        comfort: { setpoint: { type: 0, value: 23 } },
      },
    });

  return [
    controller(412, 'House', 'QC40-000412'),
    house(33, 0x100c001, 'Living room', { status: 7, value: 21.4 }, { favorite: true, settings: boundaries }),
    house(518, 0x100c002, 'Bedroom', { status: 7, value: 19.8 }, { settings: boundaries }),
    house(
      27,
      0x100c003,
      'Outdoors',
      { status: 7, value: -3.5 },
      { settings: { notifications: { min: -30, max: 35 } } },
    ),
    house(
      301,
      0x100d001,
      'Bathroom humidity',
      { status: 7, value: 54 },
      { settings: { notifications: { min: 20, max: 75 } } },
    ),
    house(44, 0x1003001, 'Leak under the sink', { status: 7 }),
    house(45, 0x1005001, 'Front door', { status: 10 }, { power: { batteries: { 1: { level: 3 } } } }),
    house(602, 0x1014001, 'Garden lights', { status: 6 }, { settings: { global: { mode: 0 }, duration: 0 } }),
    house(603, 0x1016001, 'Towel rail', { status: 5 }, { settings: { global: { mode: 0 }, duration: 0 } }),
    house(
      610,
      0x1024001,
      'Boiler',
      { status: 26 },
      {
        settings: {
          global: { dhw: true, coolant: true, bypass: false },
          dhw: { setpoint: 55, min: 30, max: 80 },
          coolant: { mode: 0, setpoint: 60, min: 30, max: 80 },
          air: { setpoint: 21 },
        },
        dashboard: {
          heating: { temperature: 66.5, pressure: 1.8, is_active: true },
          burner: { is_active: true, modulation: 68 },
          dhw: { is_active: false, temperature: 48, consumption: 7.2 },
          errors: { code: { display_code: null, error: null, text: null, diagnostic: null } },
        },
      },
    ),
    house(
      615,
      0x1018001,
      'Electricity',
      { status: 7, value: 1234.5 },
      {
        dashboard: {
          phases: { a: { power: 1.2, voltage: 229.5, current: 5.2 } },
          total_power: 1.2,
          month_expense: 186.4,
        },
        settings: { notifications: { monthly: { enabled: true, max: 300 } } },
      },
    ),
    object(640, 0x2006001, 'Heating', {
      system_id: 412,
      parent_id: 412,
      state: { status: 41 },
      dashboard: {
        mode: { global: 2, current: 2 },
        children: [652, 641, 647],
        statistic: { active: 2 },
        cascade: { actual: 52.3, setpoint: { value: 55 } },
        sensors: { hydraulic_separator: 50.1 },
      },
    }),
    circuit(652, 0x200a001, 'Radiators', 21.4),
    circuit(641, 0x2009001, 'Warm floor', 24.1),
    circuit(647, 0x2008001, 'Hot water', 48),
    object(660, 0x2003001, 'Evening lights', { system_id: 412, parent_id: 412, state: { status: 53 } }),

    controller(97, 'Greenhouse', 'QC40-000097'),
    greenhouse(91, 0x100c001, 'Beds', { status: 8, value: 4.2 }, { settings: boundaries }),
    greenhouse(92, 0x1017001, 'Watering', { status: 12 }),

    controller(230, 'Garage', 'QC40-000230', { state: { status: 0 } }),
    garage(231, 0x1007001, 'Gate', { status: 0 }),
  ];
}
