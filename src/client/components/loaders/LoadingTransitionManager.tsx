/*
 * Picks the view that fits a request's state and hands it all the props, the manager's own
 * included.
 */
import type { ComponentType } from 'react';

type ManagerProps<ViewProps> = {
  InitialComponent: ComponentType<ViewProps>;
  LoadingComponent: ComponentType<ViewProps>;
  SuccessComponent: ComponentType<ViewProps>;
  ErrorComponent?: ComponentType<ViewProps>;
  isLoading?: boolean;
  isSuccessful?: boolean;
  isUpdated?: boolean;
  loadingTransitionError?: unknown;
};

/**
 * The order decides: an error beats loading, and loading beats an earlier success. Without an
 * ErrorComponent, an error leaves the choice to the other flags.
 */
function chooseView<ViewProps>(props: ManagerProps<ViewProps>) {
  if (props.loadingTransitionError && props.ErrorComponent) return props.ErrorComponent;
  if (props.isLoading) return props.LoadingComponent;
  return props.isSuccessful || props.isUpdated ? props.SuccessComponent : props.InitialComponent;
}

export function LoadingTransitionManager<ViewProps extends object>(props: ManagerProps<ViewProps> & ViewProps) {
  const View = chooseView<ViewProps>(props);
  return <View {...props} />;
}
