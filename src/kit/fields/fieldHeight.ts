/** Android lets no text field take taps beyond its edges: each is as high as a thumb needs. */
export const FIELD_HEIGHT = 40;
