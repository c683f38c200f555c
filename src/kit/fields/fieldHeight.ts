/** On Android a text field can't take taps beyond its edges, so each one is as high as a thumb needs. */
export const FIELD_HEIGHT = 40;
