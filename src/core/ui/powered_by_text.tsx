/** Who makes the application. */
export const PoweredByText = () => (
  <p className="text-14 text-dark-blue/75">
    powered by <b>Orvane Labs</b>
  </p>
);
