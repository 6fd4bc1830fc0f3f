/** There is one reaction at most for each user and emoji. */
export type Reaction = { userId: string; emojiCode: string; timestamp: number };
