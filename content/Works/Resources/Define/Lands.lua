-- The world from above, and who rules it. Change a sign of the plan, run again, and see.
--
-- Each sign is a square of 120 units, and north is at the top. A capital letter is the capital of its realm, a small one
-- another of its places. The player's home lies where the four + meet. Nobody rules the rest:
--   %  ruins     !  raiders     o  standing stones     .  free land
Lands = Lands or {
  plan = {
    "........................................",
    ".%......%..%....n....n.n..%.o...a..a....",
    "....w.o..%..n.n...n.n.n.n..%.!....a...a.",
    ".!...w..w....n..n....n...n....a..a.a.a..",
    "...%...w..w...n..n.N..n...%..%......%...",
    "..!.w.......!...o.n.n..n....a.....a...a.",
    ".!....w......n.n.n...n....a.........a...",
    "..w.w...w.....n....n..n..o...a.....a.a..",
    ".w.w.....o......n.n..%..n...a....A..a.!.",
    "......w........n.n.%...n...a...a.....a..",
    "..w..!.W..w...o...n.d.d..n........a.a.a.",
    "....%.w..w..o...%......d..!.!.%.........",
    ".....w.w.....%...%..d.!.d....a....!...a.",
    "..........!....d...!.d.d...!...a...a....",
    "......w..w...d...d..d...d...k...a...a...",
    ".w..w..w...w..d.d.d...d...k..k....a...a.",
    "......w..%...d......D...d.....%..a......",
    ".....o....w.%.d..d.d..d..%.k.k..a.%..k..",
    "...w..w.w.......d...d...d.!....k.o..k.k.",
    "...........w..d...d....d................",
    "...w.w..%...%..d..d..d..d...k.k..k.%..k.",
    "......w..r...o..!.....d..d...!..k.k.k...",
    "..%.!.......r..........%......K..%.%.k..",
    ".!.!.%.........r...%.!.....k...k......k.",
    "..!......r........!......!..k...%.k..k..",
    ".%.....r...r....r...!.k.k.....k..k....%.",
    "...r.r...r........%..%....k....k.....%..",
    "...........r...r.r......k.....k.k.......",
    ".%....r...r..R..r...r..k.%.s.s...k..s...",
    "........r.........r.......s.............",
    ".!.r.....%......r......r....s.s.s....s..",
    ".....%r.r.............r.%.!......s.s....",
    ".%.!..........r............s..........s.",
    "..h..h!...r.r.......%..!..s..s...s..s...",
    "..%......r.....o..%..o......s..S...s..s.",
    "..h++....r...r..r......s..s.........s...",
    ".!.++h%..r.o..r..%..%.........s....s..s.",
    "..o..h...%......r..%.o..s.......s....s..",
    "..%!..h.!........%....s..s.s.s...s....s.",
    "........................................",
  },

  -- Places get their names in the order of the plan: Reedford, Ottermere, Heronwade, … Colours are red, green and blue.
  realms = {
    { sign = "h", name = "Green Valley", ruler = "you", color = "6CBF4B",
      first = "Apple Clover Daisy Elm Hazel", last = "ton bury" },
    { sign = "r", name = "the Reedmark", ruler = "Countess Ilva", color = "3FA7D6",
      first = "Reed Otter Heron Swan Marsh Eel Willow", last = "ford mere wade bridge lock" },
    { sign = "s", name = "the Sun Coast", ruler = "Prince Tallis", color = "F2C230",
      first = "Amber Lark Olive Vine Gull Saffron Fig", last = "strand bay shore haven sands" },
    { sign = "k", name = "the Free Towns", ruler = "Old Mother Coin", color = "E8862E",
      first = "Copper Fair Silver Penny Barrel Cart Wool", last = "cross gate market hall stead" },
    { sign = "d", name = "the Dusk Throne", ruler = "the Pale Queen", color = "9A1FF0",
      first = "Raven Moon Grave Night Thorn Bell Moth", last = "spire mourn keep watch hollow" },
    { sign = "w", name = "the Wild Clans", ruler = "Mother Sedge", color = "2F9C8F",
      first = "Moss Elder Briar Owl Fern Badger Root", last = "wood den holt glade stump" },
    { sign = "n", name = "Northhold", ruler = "Jarl Brannoc", color = "C9DDF0",
      first = "Frost Wolf Iron Bear Stone Hawk Snow", last = "gard heim fell hold wick" },
    { sign = "a", name = "the Ashen March", ruler = "Duke Orsin the Grey", color = "D2453F",
      first = "Ash Cinder Crow Ember Smoke Soot Flint", last = "burn fall tor ridge scar" },
  },

  -- The kinds of places that nobody rules.
  free = {
    { sign = "%", kind = 106, model = "ruin", first = "Silent Fallen Sunken Burnt Nameless Weeping Crooked",
      last = "Abbey Tower Bastion Gate Hall", tells = "Nobody has lived here for a hundred years. Send an army to search it",
      finds = { "a rusty crown", "a map of a coast that nobody knows", "owls, who look at them", "a cellar full of old wine",
        "a door that leads nowhere", "a sword with their king's name on it" } },
    { sign = "!", kind = 107, model = "camp", men = 40, coins = 20, first = "Red Laughing Toothless Barefoot Black Drunken Howling",
      last = "Wolves Knives Crows Rats Boars", tells = "Raiders, who rob your farmers. Drag an army onto them" },
    { sign = "o", kind = 108, model = "stones", first = "Seven Whispering Leaning Sleeping Grey Dancing Old",
      last = "Sisters Giants Kings Maidens Brothers", tells = "Nobody knows who raised them. Send an army to look",
      finds = { "that the stones are warm", "one stone more than yesterday", "flowers, which somebody lays down each night" } },
  },

  -- The places of a realm take turns in these kinds. Its capital is a city like the player's. Each place has men who
  -- defend it, coins for who takes it, and claims land: a square with sides of so many units.
  capital = { kind = 101, what = "the capital", men = 250, coins = 150, land = 300 },
  places = {
    { kind = 103, what = "a village", model = "village", men = 40, coins = 20, land = 140 },
    { kind = 104, what = "a fortress", model = "fortress", men = 160, coins = 50, land = 220 },
    { kind = 103, what = "a village", model = "village", men = 60, coins = 25, land = 180 },
    { kind = 105, what = "a town", model = "town", men = 110, coins = 60, land = 260 },
  },

  -- Where a place stands in each of 4 x 4 squares, through which the map's roads always run alike: beside the road,
  -- counted from the square's lower left corner, or in the middle without one.
  besideRoad = {
    { { 42, 45 }, { 60, 57 }, { 66, 60 }, false },
    { { 72, 51 }, { 60, 60 }, false, { 48, 24 } },
    { { 39, 69 }, { 90, 93 }, { 60, 20 }, { 57, 60 } },
    { { 54, 60 }, false, { 36, 72 }, false },
  },
}
