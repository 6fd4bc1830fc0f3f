import type { AdminUser } from '#common/api/adminApi.ts';

export type UserSectionProps = { user: AdminUser; loadUser: () => Promise<void> };
