/** Somebody's words, and what others have answered. */
export type Post = readonly [
  author: string,
  text: string,
  ...answers: (readonly [author: string, text: string])[],
];

/** What the audience says to the session that is on now. */
export const CHAT: readonly (readonly [author: string, line: string])[] = [
  ["Chloé Martin", "Good evening from the courtyard. The picture is lovely on the big wall!"],
  ["Omar Haddad", "Is that the old slipway on the left? I learned to swim there."],
  ["Grace Okonkwo", "It is. The speakers read along: write your questions into the box below the film."],
  ["Yuki Tanaka", "The timber piles are from 1911, and still sound."],
  ["Emily Clarke", "Could somebody turn the sound up a little at the back?"],
  ["Theo Laurent", "On it."],
  ["Emily Clarke", "Perfect, thank you."],
  ["Ravi Menon", "How wide is the cycle path next to the cranes?"],
  ["Tomás Herrera", "Two metres forty. We wanted three; the cranes were here first."],
  ["Ravi Menon", "Fair enough, they weigh more."],
  ["Leila Farahani", "Who painted the yellow door at minute four?"],
  ["Grace Okonkwo", "The children of the school next to it. They repaint it each spring."],
  ["Hannah Fischer", "Our pupils would like to know which colour comes next."],
  ["Grace Okonkwo", "They vote in March. Last year blue lost by one vote."],
  ["Daniel Kowalski", "From the fire service: thank you for leaving the gate wide enough."],
  ["Isabel Moreau", "What did the forty neighbours get for their evenings?"],
  ["Tomás Herrera", "Soup, child care and the right to say no."],
  ["Isabel Moreau", "Did they ever say it?"],
  ["Tomás Herrera", "Twice. Once to us. They were right."],
  ["Noor van Dijk", "The water stands very close to the edge there. What happens at a spring tide?"],
  ["Tomás Herrera", "The lowest step goes under, and the benches on it are made for that."],
  ["Noor van Dijk", "I would like to see those benches."],
  ["Chloé Martin", "They stand in the courtyard, next to the soup."],
  ["Marcus Bell", "Whose land is the strip between the rails?"],
  ["Grace Okonkwo", "The port’s, lent for thirty years. Pedro can tell you more, he signed it."],
  ["Pedro Almeida", "I did, with the neighbours’ pen. They have it framed."],
  ["Viktor Novak", "Does the tram still ring its bell there at night?"],
  ["Grace Okonkwo", "Only if somebody sleeps on the rails."],
  ["Julia Schmidt", "Is the film anywhere to be seen later? I have a lecture at six."],
  ["Grace Okonkwo", "It stays on this page, both parts."],
  ["Julia Schmidt", "Wonderful."],
  ["Rosa Jiménez", "The lady with the red scarf says what we hear at every meeting: ask before you draw."],
  ["Ingrid Solberg", "She is on our board now."],
  ["Kenji Mori", "I have counted eleven people in the shade and two in the sun. Somebody planted well."],
  ["Chloé Martin", "Field maples. They ask for little."],
  ["Aisha Khan", "Is there a way down to the water without steps?"],
  ["Tomás Herrera", "A ramp behind the second crane. You see it in part two."],
  ["Aisha Khan", "Thank you. I will try it tomorrow and report."],
  ["Omar Haddad", "The swimmers at the end: is that allowed?"],
  ["Grace Okonkwo", "Since last summer. Bring a towel."],
];

/** The discussion of the opening, the longest of the event. */
export const OPENING: readonly Post[] = [
  [
    "Hannah Fischer",
    "How do you ask people who never come to a meeting?",
    [
      "Amara Diallo",
      "We went to the laundrette. Forty minutes, nothing to do, and everybody has an opinion.",
    ],
    ["Rosa Jiménez", "In our quarter it is the bus stop at six in the morning."],
    ["Hannah Fischer", "The school gate at four, then. I can lend you one."],
    ["Amara Diallo", "Taken! I will write to you."],
  ],
  [
    "Jonas Weber",
    "The slide with the noise before and after went by quickly. Are the numbers somewhere?",
    ["Amara Diallo", "In the annual report of the city, page 31. Six decibels less at noon, nine at night."],
    ["Theo Laurent", "We measured the same places and got seven. Close enough to be friends."],
    ["Jonas Weber", "Thank you both. Nine at night is a different street."],
  ],
  [
    "Sofia Rossi",
    "What would you not do again?",
    ["Amara Diallo", "Announce it in August. Nobody was at home, and everybody felt passed over."],
    ["Grace Okonkwo", "We have added ten minutes for this question tomorrow. It is the best one each year."],
  ],
  [
    "Marcus Bell",
    "Is a promise made at such an evening binding for the council?",
    ["Amara Diallo", "Not by law. We print them and hang them up in the town hall, with a date beside each."],
    ["Marcus Bell", "That may well work better."],
    ["Ingrid Solberg", "We do the same in our stairwells."],
  ],
  [
    "Kwame Mensah",
    "The shops on the quay: did none of them close?",
    ["Amara Diallo", "Two did, and three opened. The baker came back."],
    ["Isabel Moreau", "That is also what we see elsewhere: a hard first year, and a good second one."],
    ["Kwame Mensah", "I will tell my stalls. They like bakers."],
  ],
  [
    "Patrick O’Neill",
    "Who clears the snow where no car drives any more?",
    ["Amara Diallo", "The same people, with smaller machines. They say that they can hear themselves think."],
  ],
  [
    "Leila Farahani",
    "I would love to paint the wall behind the stage. Whom do I ask?",
    ["Grace Okonkwo", "Me. Come to the welcome desk at lunch, and bring a sketch."],
    ["Leila Farahani", "I have three."],
  ],
  [
    "Emily Clarke",
    "The library has kept the minutes of each evening since the first. Everybody may read them.",
    ["Sofia Rossi", "This is gold. Until when are you open today?"],
    ["Emily Clarke", "Until seven. There is tea."],
  ],
  ["Viktor Novak", "As one who drives through it forty times a day: people wave now."],
];

/** What visitors ask at a booth, and what its staff answer. */
export const BOOTH = "Rainwell";
/**
 * Every entry is a Post, so it reads as author, text and then the rest as a list of answer pairs.
 * The first one, about the small tank, gives a list with one pair. Two entries, the one about
 * courtyards of less than forty square metres and the one about whose water it is, end after the
 * question, so their list of answers is empty and a reader of this data must cope with that. The
 * names are plain strings that the type can't check, so a misspelt one still compiles. Nothing in
 * an entry says which booth it belongs to.
 */
export const QUESTIONS: readonly Post[] = [
  ["Omar Haddad", "How deep does the small tank go?", ["Nora Benali", "One metre twenty, with the lid."]],
  [
    "Ingrid Solberg",
    "Can it stand below a bicycle shed?",
    ["Tomás Herrera", "Yes, and the shed may have a green roof."],
  ],
  ["Julia Schmidt", "Do you take trainees in spring?", ["Tomás Herrera", "Two. Come by, we have cake."]],
  ["Lucía Fernández", "Is there a version for courtyards of less than forty square metres?"],
  [
    "Noor van Dijk",
    "Who may look after it once it is built?",
    ["Nora Benali", "Any plumber. A day’s course is part of the price."],
  ],
  [
    "Daniel Kowalski",
    "Can the fire service draw water from it?",
    ["Nora Benali", "With the coupling that you have. I can show it."],
  ],
  [
    "Kwame Mensah",
    "What does it do when a market stands on top?",
    ["Tomás Herrera", "It waits. Up to twelve tonnes."],
  ],
  ["Zoe Papadakis", "Do newts get out again?", ["Nora Benali", "There is a small ladder for them. Really."]],
  ["Marcus Bell", "Is the water in it mine or the city’s?"],
  [
    "Chloé Martin",
    "Which plants stand a week under water?",
    ["Nora Benali", "Sedges, irises, and willows if you let them."],
  ],
  [
    "Hannah Fischer",
    "May a class of twenty-four visit your workshop?",
    ["Tomás Herrera", "On Thursdays, with boots."],
  ],
  [
    "Samuel Adeyemi",
    "Could the pump run on our spare heat?",
    ["Tomás Herrera", "Now that is a meeting. Tomorrow at ten?"],
  ],
];

/** The first member's conversations: the latest comes last, and her own lines begin with ">". */
export const LETTERS: readonly (readonly [with_: string, ...lines: string[]])[] = [
  [
    "Emily Clarke",
    "The book about benches is in. Shall I keep it for you?",
    "> Please! I will come on Friday.",
  ],
  [
    "Patrick O’Neill",
    "Your bench on bridge 4 is one centimetre too close to the rail.",
    "> Which end?",
    "The one with the view, of course.",
    "> We will move it on Monday.",
  ],
  [
    "Kwame Mensah",
    "> Could the market do without the two stalls at the pump?",
    "On Wednesdays. Not on Saturdays.",
  ],
  [
    "Rosa Jiménez",
    "We meet on Tuesday at seven, there is soup. Will you tell us about the square?",
    "> With pleasure. How many are you?",
    "Between six and sixty.",
  ],
  [
    "Theo Laurent",
    "Your quay has 52 decibels at noon. I have heard libraries that were louder.",
    "> May I quote you?",
    "With the number, please.",
  ],
  [
    "Isabel Moreau",
    "> Do you have the sales figures by street?",
    "By quarter. I will send you the table tonight.",
  ],
  [
    "Ravi Menon",
    "Bicycle stands beside the benches, or behind them?",
    "> Behind. People talk to people, not to wheels.",
  ],
  [
    "Hannah Fischer",
    "Class 4b has drawn eleven benches. One has wings.",
    "> I would like to see that one first.",
  ],
  [
    "Leila Farahani",
    "Can the backs be painted?",
    "> Every second one. The others stay wood.",
    "Then I will take every second one.",
  ],
  [
    "Omar Haddad",
    "The ground at the crane carries two tonnes, not three.",
    "> Good that you have looked. So no concrete feet?",
    "Screw piles. I will draw you one.",
  ],
  [
    "Ingrid Solberg",
    "Our tenants ask whether they may have your bench for their courtyard.",
    "> The drawings are free. Tell them to use larch.",
  ],
  [
    "Kenji Mori",
    "The shade map of Halvorsund is ready. Your square is a frying pan between two and four.",
    "> I was afraid of that. Can I show it tomorrow?",
    "It is yours.",
  ],
  [
    "Aisha Khan",
    "Forty-five centimetres is too low for many. Could every third one be higher?",
    "> Yes, with arms. I have changed the drawing.",
  ],
];

/** Her longest one. */
export const LONG_LETTER = {
  with: "Chloé Martin",
  lines: `Are you at the quay already?
> Since seven. The light is worth it.
I bring the tree list.
> And I the coffee.
Eleven trees, nine benches. Somebody will have to stand.
> Or lean. Trees are good at that.
Field maple or lime?
> What does the wind say?
It says maple.
> Then maple.
How far from the edge?
> Four metres, because of the cranes.
The roots will want five.
> Then the cranes will have to move. They are used to it.
I ask Pedro.
> Tell him that I said please.
He says four and a half.
> Sold.
Who waters them in the first summer?
> The café, if we give them two benches.
One bench and a half.
> Half a bench is called a stool.
Then two stools.
> They have agreed.
You are quick.
> They were hungry for shade.
What about the corner by the pump?
> Children play there. No thorns, please.
Serviceberry. One can eat it.
> Can one eat it before the birds do?
No.
> The children will learn something about birds.
I have a question about the gravel.
> Ask.
Wheelchairs?
> Aisha has tried three kinds. The bound one works.
Costs twice as much.
> And lasts three times as long.
I will write that into the report.
> With Aisha’s name, please.
Of course.
> Is there anything for the north side?
Moss. And patience.
> I have a lot of moss.
The city’s gardeners want to know who prunes.
> They do.
That is what they were afraid of.
> Every third year, says your list.
My list is an optimist.
> I like your list.
Lunch?
> At the long table, at half past twelve.
I sit with the people from Port Selene.
> Ask them how they keep their limes alive.
With fish, they say.
> With fish?
Old harbour trick. I don’t want to know more.
> Neither do I.
They send a recipe anyway.
> For the limes or for us?
It does not say.
> Then we try it on Jonas.
He has eaten it.
> And?
He asks for the numbers.
> That is our Jonas.
Back to work: the mayor wants one tree with a story.
> The old pear from the customs yard?
It would have to move in November.
> Does it want to?
Nobody has asked it. Typical.
> I know somebody who gives talks about that.
I will measure it tomorrow.
> I hold the tape.
Eight o’clock?
> Eight. With coffee.
One more thing.
> Yes?
The bench by the water, the one with the high back: keep it.
> It was never in danger.
Then see you at eight.`.split("\n"),
};
