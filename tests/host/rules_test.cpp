// What the sample's rules owe to a player's fingers.
#include "tests/host/client_program.h"

namespace {

// One test case. The name becomes the name of the test, and the play becomes the body of a Lua
// function, so a return in it ends the case at once with the fault as its value, while running off
// its end means that the promise was kept.
struct Promise {
  const char* name;
  // Lua that answers what is wrong, or nothing. The player has just arrived in the world.
  const char* play;

  // Google Test finds this by its name and prints the case by it, rather than as the bytes of two
  // pointers.
  friend void PrintTo(const Promise& promise, std::ostream* out) { *out << promise.name; }
};

// Places in the world are Vec3 with the height in the middle, but GetArmyPos answers a Vec2 whose
// y is the z of the world. Numbers depend on each other: the lake of radius 45 around x 140 ends
// at x 185, so the army starts outside at 194 and is dragged to 170, which is inside. The enemy at
// (95, 340) is about 46 from the middle, just ashore. Where 60 men leave the city with each of six
// drags, lastFromCastle has to stop at 3004, after four armies. Changes to map.json may need
// changes here.
const Promise promises[] = {
    {"AFingerFoundsACityWhereThePlayerArrives", R"(
      local finger = Input.press(Game.Spot(0.5, 0.4))
      Game.Seconds(2)
      Input.lift(finger)
      if not City.layout then return "none stands there" end
    )"},
    {"ArmiesThatAttackTogetherStandBesideEachOtherAndBurnThePlaceUntilAllAreGone", R"(
      local camp, places = Castles.known[2010].place, {}
      Castles.known[2010].men = 400
      world:MoveCameraToPosImmediate(camp, 40)
      Game.Seconds(1)
      for uid = 42, 44 do
        world:SpwanArmyByFormat(uid, 1, 60, 0, Client.ArmType.HUMEN, camp + Vec3(14, 0, 8), true, Vec2(1, 0), false)
        Armies.Attack(uid, 2010, false)
      end
      Game.Seconds(4)
      for uid = 42, 44 do
        local place = world:GetArmyPos(uid)
        for other, taken in pairs(places) do
          local way = place - taken
          if math.sqrt(way.x ^ 2 + way.y ^ 2) < 2.5 then return uid .. " stands within " .. other end
        end
        places[uid] = place
        if not world:IsInFight(uid) then return uid .. " doesn't fight" end
      end
      for uid, burns in ipairs { true, true, false } do
        Armies.Remove(41 + uid)
        Game.Seconds(2)
        local drawn = table.concat(Client.engine.Rendering.record()):find("flames") ~= nil
        if drawn ~= burns then return string.format("fire after %d have gone: %s", uid, drawn) end
      end
    )"},
    {"TroopsLeaveTheCityToJoinAnArmyBeforeItsWalls", R"(
      City.home = Vec3(480, 0, 480)
      for uid, way in pairs { [42] = 5, [43] = 0 } do
        world:SpwanArmyByFormat(uid, 1, 60, 0, Client.ArmType.HUMEN, City.home + Vec3(way, 0, 0), true, Vec2(1, 0), false)
      end
      Armies.Approach(43, 42, true)
      Game.Seconds(4)
      local place = world:GetArmyPos(43)
      local function From(x, z) return math.sqrt((place.x - x) ^ 2 + (place.y - z) ^ 2) end
      if From(480, 480) < 4 then return "they stand amid the houses" end
      if From(485, 480) < 2.5 or From(485, 480) > 4 then return From(485, 480) .. " from the other army" end
    )"},
    {"ArmiesGoRoundTownsAndStandWhereFingersMeetThem", R"(
      local town, army, nearest = Castles.known[2011].place, 42, 99
      world:MoveCameraToPosImmediate(town, 34)
      world:SpwanArmyByFormat(army, 1, 60, 0, Client.ArmType.HUMEN, town - Vec3(0, 0, 9), true, Vec2(1, 0), false)
      Game.Seconds(1)
      Armies.March(army, Vec2(town.x, town.z + 9))
      for _ = 1, 100 do
        Game.Frames(1)
        local way = world:GetArmyPos(army) - Vec2(town.x, town.z)
        nearest = math.min(nearest, math.sqrt(way.x ^ 2 + way.y ^ 2))
      end
      if nearest < 3 then return "it marches through the houses" end
      Armies.Attack(army, 2011, false)
      Game.Seconds(3)
      local place = world:GetArmyClientScreenPos(army)
      Game.Drag(place, place + Vec2(300, 200))
      if world:IsInFight(army) then return "a finger can't call it away from behind the town" end
    )"},
    {"TheCityHasOnlySoManyMenWhoGoOnWithTheirMarchAfterAVisitElsewhere", R"(
      City.Settle(Vec3(480, 0, 480))
      Game.Seconds(2)
      world:MoveCameraToPosImmediate(Vec3(452, 0, 460), 90)
      Game.Seconds(1)
      local home, camp = Castles.Get(1001):GetCurPosition(), Castles.known[2010].place
      for _ = 1, 6 do
        local finger = Input.press(world:ConvertWorldPosToScreenPos(home))
        Game.Seconds(1)
        Input.move(finger, world:ConvertWorldPosToScreenPos(camp))
        Game.Frames(5)
        Input.lift(finger)
        Game.Frames(2)
      end
      if Armies.lastFromCastle ~= 3004 then return Armies.lastFromCastle - 3000 .. " armies of 60 men have left" end
      Maze.Open()
      Game.Seconds(2)
      World.Open()
      while not World.ready do Game.Frames(1) end
      Game.Seconds(16)
      if not Castles.known[2010] or Castles.known[2010].men < 40 then return end
      return "they have forgotten whom they should attack"
    )"},
    {"NewcomersHearWhatComesNextAlsoAfterAnAdventure", R"(
      local finger = Input.press(Game.Spot(0.5, 0.4))
      Game.Seconds(2)
      Input.lift(finger)
      Maze.Open()
      Game.Seconds(14)
      World.Open()
      local news = {}
      for second = 1, 40 do
        Game.Seconds(1)
        local main = UIManager.Root("Main")
        if second == 15 then world:MoveCameraToPosImmediate(City.home, 150) end
        if second == 25 then Lands.Take(2010) end
        if main then news[#news + 1] = main.UiManifestDic[2].component.text end
      end
      news = table.concat(news, " ")
      if not news:find("Two fingers.*Raiders camp.*are beaten.*Heronwick") then return "they hear " .. news end
    )"},
    {"ArmiesGoRoundLakes", R"(
      local lake, radius, own, enemy = Vec2(140, 330), 45, 42, 43   -- as in map.json
      local function Put(uid, place, isOwn)
        world:SpwanArmyByFormat(uid, 1, 60, 0, Client.ArmType.HUMEN, Vec3(place.x, 0, place.y), isOwn, Vec2(1, 0), false)
      end
      local function NearestToMiddle()
        local nearest = radius * 9
        for _ = 1, 300 do
          Game.Frames(1)
          local way = world:GetArmyPos(own) - lake
          nearest = math.min(nearest, math.sqrt(way.x ^ 2 + way.y ^ 2))
        end
        return nearest
      end
      Armies.speed = 15
      world:MoveCameraToPosImmediate(Vec3(182, 0, 330), 40)
      Put(own, Vec2(194, 330), true)
      Game.Seconds(2)
      Game.Drag(world:GetArmyClientScreenPos(own), world:ConvertWorldPosToScreenPos(Vec3(170, 0, 330)))
      if NearestToMiddle() < radius then return "an army that was dragged onto the lake goes there" end
      Put(enemy, Vec2(95, 340), false)
      Armies.Attack(own, enemy, true)
      if NearestToMiddle() < radius - 1 then return "an army crosses the lake towards an enemy on its shore" end
      if not world:IsInFight(own) then return "it doesn't reach him" end
    )"},
};

// The parameter is copied from the table above, so a new entry there becomes a test without
// further code.
struct Rules : ClientProgram, testing::WithParamInterface<Promise> {};

}  // namespace

// Each promise gets a program of its own, so armies, cities and changed speeds of one play can't
// disturb the next.
TEST_P(Rules, KeepTheirPromise) {
  // The play is pasted in as it stands, between the head and the end of Play, so it can use Vec2,
  // Vec3, Input and world, which are locals declared before that function. It runs in a task
  // because it waits for frames, first until the world is ready and the curtain is gone. Through
  // pcall an error in Lua arrives in fault just as a returned text does: both are printed after
  // "Wrong: ", and a play that returns nothing prints "Wrong: nil". Quitting follows the print, so
  // a broken promise also ends the program early.
  Write("play.lua", std::string(R"(
    local Vec2, Vec3, Input = Client.engine.Vec2, Client.engine.Vec3, Client.engine.Input
    local world = Client.BigWorldManager.Instance
    local function Play()
    )") + GetParam().play +
                        R"(
    end
    Client.TaskManager.CreateTask(function()
      while not World.ready do Game.Frames(1) end
      World.AwaitCurtain()
      local _, fault = pcall(Play)
      print("Wrong: " .. tostring(fault))
      Client.SDKManager.Instance:QuitGame()
    end))");
  // A step of 0.05 makes 20 frames a second of the game: the 100 frames of the march around the
  // town are 5 seconds, and the 300 frames at the lake are 15. Plays that count frames depend on
  // this number. The 120 seconds have to hold the longest play together with the arrival in the
  // world.
  Outcome run =
      Run("--offline --step 0.05 --seconds 120 --script " + (content / "play.lua").string());
  // The line breaks on both sides demand the whole line, so a fault that merely begins with nil
  // doesn't pass. A program that crashes or runs out of time before the print lacks the line and
  // fails too; its full output is then shown.
  EXPECT_NE(run.text.find("\nWrong: nil\n"), std::string::npos) << run.text;
}

// Names may hold just letters, digits and underscores, and no two may be the same.
INSTANTIATE_TEST_SUITE_P(Sample, Rules, testing::ValuesIn(promises),
                         [](const auto& promise) { return std::string(promise.param.name); });
