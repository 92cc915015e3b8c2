/** Ids of sample objects that several files refer to. */

/** Ann's house, in the new cabinet: its controller, and the programme of its heating circuits. */
export const house = 412;
export const houseHeating = 640;
/** The controller of Ann's garage. */
export const garage = 230;

/** Otto's controllers in the old cabinet, and the programme of the cottage's heating circuits. */
export const cottage = 3012;
export const workshop = 3013;
export const cottageHeating = 10_001;
