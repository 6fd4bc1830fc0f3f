type LoadTextTools = () => Promise<unknown>;

let loader: LoadTextTools | undefined;

/** The toolbar says how its text tools are fetched. */
export const setTextToolsLoader = (loadTools: LoadTextTools) => {
  loader = loadTools;
};

/** Called along with an editor's own loading, so that the tools are there in the render in which editing starts. */
export const loadTextTools = async () => loader?.();
