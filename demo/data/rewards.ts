const dayMs = 86_400_000;

/** A moment so many days from now, as the service writes it. */
const inDays = (days: number, today: Date) =>
  new Date(today.getTime() + days * dayMs).toISOString().slice(0, 19);

const periods = { weekly: 7, monthly: 30, trimonthly: 91, semiannual: 182, yearly: 365 };

/** The pictures, each with the sign on it. */
export const badgeImages: Record<string, string> = {
  'measurer.png': '♥',
  'pills.png': '✚',
  'calls.png': '☎',
  'steps.png': '★',
};

/** The badges for one kind of task; who has made none has earned none. */
function category(id: number, name: string, doing: string, imageName: string, made: number, today: Date) {
  const badge = ([period, days]: [string, number], position: number) => {
    const runs = made > 0 && position < 3;
    return {
      id: id + 1 + position,
      badgeName: `${name}, ${period}`,
      badgeDescription: `${doing} on ${Math.round(days * 0.8)} days out of ${days}.`,
      isOwned: 'false',
      ...(runs && { isInProgress: 'true' }),
      dateStart: inDays(-made, today),
      dateEnd: inDays(days - made, today),
      completionsMade: String(made),
      completionsNeeded: String(Math.round(days * 0.8)),
      imageName,
    };
  };
  const lists = Object.entries(periods).map((period, position) => [period[0], [badge(period, position)]]);
  return {
    baseline: {
      id,
      badgeName: name,
      badgeDescription: `${doing} for the first time.`,
      coinValue: '20',
      isOwned: String(made > 0),
      dateEarned: made > 0 ? inDays(-made, today) : null,
      imageName,
    },
    hidden: Object.fromEntries(lists),
  };
}

/** A badge in levels, each of which asks for more than the one before. */
function progressive(
  id: number,
  badgeName: string,
  doing: string,
  imageName: string,
  made: number,
  today: Date,
) {
  const step = (completionsNeeded: number, coins: number) => ({
    badgeDescription: `${doing} ${completionsNeeded} times.`,
    coinValue: String(coins),
    isOwned: String(made >= completionsNeeded),
    dateEarned: made >= completionsNeeded ? inDays(completionsNeeded - made - 1, today) : null,
    imageName,
    completionsMade: String(Math.min(made, completionsNeeded)),
    completionsNeeded: String(completionsNeeded),
  });
  const levels = [10, 25, 50].map((needed, index) => ({
    id: id + 1 + index,
    level: index + 1,
    ...step(needed, 50 * (index + 1)),
  }));
  return { id, badgeName, ...step(5, 25), levels };
}

/** All badges, and how far a person has come who has done so many tasks. */
export const badgeCatalogue = (made: number, today = new Date()) => ({
  progressiveBadges: [
    progressive(100, 'Steady hand', 'Measure', 'measurer.png', made * 3, today),
    progressive(110, 'On time', 'Take your medication', 'pills.png', made * 10, today),
    progressive(120, 'Good talks', 'Talk to your carer', 'calls.png', Math.floor(made / 2), today),
  ],
  taskBadges: {
    measurements: category(200, 'Measurements', 'Measure', 'measurer.png', made, today),
    medication: category(210, 'Medication', 'Take your medication', 'pills.png', made, today),
    teleconsultation: category(220, 'Talks', 'Talk to your carer', 'calls.png', 0, today),
    rehability: category(230, 'Exercises', 'Do your exercises', 'steps.png', 0, today),
    others: {},
  },
});
