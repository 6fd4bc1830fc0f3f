/** The part of the drawing in `viewBox` fills its box as a picture does: in other proportions, its middle shows. */
export const getSvgString = (svg: string, viewBox?: string | null) =>
  viewBox
    ? svg
        .replace(/ viewBox="[^"]*"/, '')
        .replace('<svg', `<svg viewBox="${viewBox}" preserveAspectRatio="xMidYMid slice"`)
    : svg;
