/** `date` is a day in ISO form, `url` a path of the service. */
export type Release = { _id: string; title: string; date: string; version: string; body: string; url: string };
