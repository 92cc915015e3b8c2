import { luminance } from '../../../ui/theme/colours';

/** The colour of text on the colour of a state, which can be light. */
export const textOnState = (colour: string) => (luminance(colour) > 0.5 ? '#111114' : '#fff');
