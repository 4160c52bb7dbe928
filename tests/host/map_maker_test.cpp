// What an author sees who has changed the plan of the sample's world.
#include "engine/base/file.h"
#include "tests/host/client_program.h"

// Make replaces map.json in the test's content folder and runs the map maker on that folder. Map
// reads one asset that the tests expect it to write, so comparing Map before and after Make tells
// whether a run has touched the result.
struct MapMaker : ClientProgram {
  Outcome Make(const std::string& plan) {
    Write("map.json", plan);
    return Client(content.string(), MAP_MAKER);
  }
  auto Map() { return engine::readFile(content / "Works/Resources/Asset/BaseMapQuadTree0.asset"); }
};

TEST_F(MapMaker, TellsAllSlipsAtOnceAndKeepsTheFormerMap) {
  const auto before = Map();
  Outcome run = Make(R"({
    "landscapes": [
      {"grows": [{"kind": "Oak", "groups": -5}, {"kind": "Oak", "around": {"x": 960, "y": 20}}],
       "lakes": [{"kind": "Lake", "radius": 4500}]},
      {}, {}, {}],
    "everywhere": [{"kind": "Oak", "every": 500}, {"kind": "Oak", "eech": 3}],
    "blocks": [{"block": 1100}],
    "places": [{"id": 1, "at": {"x": 9000}}]})");
  EXPECT_EQ(run.code, 1);
  const char* slips[] = {
      "landscapes[0].grows[0].groups: -5 isn't 0 or more",
      "landscapes[0].grows[1].around.x: 960 isn't from -240 to 720",
      "landscapes[0].lakes[0].radius: 4500 isn't from 0 to 480",
      "everywhere[0].every: 500 isn't from 0 to 480",
      "no field is called everywhere[1].eech",
      "blocks[0].block: 1100 isn't from 0 to 99",
      "places[0].at.x: 9000 isn't from -480 to 4800",
  };
  // The path before a slip and the line break after it are part of what is sought, so a message
  // with anything added at its end fails.
  for (const char* slip : slips)
    EXPECT_NE(run.text.find((content / "map.json: ").string() + slip + "\n"), std::string::npos)
        << slip;
  // Seven slips make eight lines, as the program prints one more line that isn't compared. The
  // count catches a slip that is told twice, and complaints about fields that are right, such as
  // the y of 20.
  EXPECT_EQ(std::ranges::count(run.text, '\n'), std::ssize(slips) + 1) << run.text;
  EXPECT_EQ(Map(), before);
}

TEST_F(MapMaker, KeepsTheFormerMapWhereTooMuchGrowsTogether) {
  const auto before = Map();
  // One wood asks for 2 groups of 4000 rocks, 8000 in all, which is below the 10000 of the
  // message. It is put in twice, so that just the sum of 16000 is too much.
  const std::string woods = R"({"kind": "Rock", "groups": 2, "each": 4000, "apart": 0})";
  Outcome run = Make(R"({"landscapes": [{}, {}, {}, {"grows": [)" + woods + "," + woods + "]}]}");
  EXPECT_EQ(run.code, 1);
  EXPECT_NE(run.text.find("more than 10000 things grow in one block"), std::string::npos)
      << run.text;
  EXPECT_EQ(Map(), before);
}

// Rocks at the edge of a block, a growth that is switched off, a wood as dense as it can be, a lake across the edge of two
// landscapes, a sea, and places of a larger level.
TEST_F(MapMaker, WhatMayBeMeantIsNoSlip) {
  const auto before = Map();
  // The first two lakes are one: x 475 in a landscape 480 wide is x -5 in its neighbour.
  Outcome run = Make(R"({
    "landscapes": [
      {"grows": [{"kind": "Rock", "each": 40, "spread": 12, "around": {"x": 200, "y": -5}},
                 {"kind": "Oak", "groups": 0, "home": {"x": 490, "y": -10}},
                 {"kind": "Oak", "groups": 500, "each": 40, "spread": 40, "apart": 9}],
       "lakes": [{"kind": "Lake", "center": {"x": 475, "y": 120}, "radius": 40}]},
      {"lakes": [{"kind": "Lake", "center": {"x": -5, "y": 120}, "radius": 40}]}, {},
      {"lakes": [{"kind": "Lake", "center": {"x": 240, "y": 240}, "radius": 340}]}],
    "levels": [{"id": 3, "ground": "Arena_Ground", "places": [{"id": 1, "at": {"x": -80}}],
                "grows": [{"kind": "Oak", "around": {"x": -80, "y": 0}}]}]})");
  EXPECT_EQ(run.code, 0);
  EXPECT_EQ(run.text, "");
  // Without this, a program that did nothing and said nothing would pass.
  EXPECT_NE(Map(), before);
}
