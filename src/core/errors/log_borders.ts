import * as Utils from '@/utils/logging';

// The log outlives a logout. What stands before such a line is not for the server of those who come after it.
const anotherPerson = 'Somebody else signs in';
const anotherServer = 'Another server is chosen';

export const markAnotherPerson = () => Utils.log(anotherPerson);
export const markAnotherServer = () => Utils.log(anotherServer);

const border = new RegExp(`^I [\\dT:.-]+: (${anotherPerson}|${anotherServer})$`);

export const isBorder = (line: string) => border.test(line);
