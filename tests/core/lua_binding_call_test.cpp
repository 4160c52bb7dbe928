/*
 * Runs Lua code against small C++ classes and checks what crosses the border: arguments, results,
 * fields, listeners, errors and replaced methods. Describe macros list the fields, while the LUA_
 * macros make methods known and let Lua functions take their place. A table of short expressions
 * covers calls from Lua; the tests after it hold a state and C++ objects side by side and look at
 * both. A state's end takes its replacements with it, but static fields and singletons outlast it,
 * so a test that changes them has to put them back.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/core/lua/lua_state.h"
#include "client/core/lua/value_members.h"
#include "client/core/lua/working_field.h"
#include "client/core/manager_bodies.h"

namespace client {

// The gap before 7 shows that Lua gets the value of a constant and not its place in the list.
enum class Mood { Calm, Angry = 7 };
BOOST_DESCRIBE_ENUM(Mood, Calm, Angry)

struct Wheel {
  int size = 3;
  std::string maker = "none";
};
BOOST_DESCRIBE_STRUCT(Wheel, (), (size, maker))

struct Yard {
  float width = 0, depth = 0;
  float Area() const { return width * depth; }
  // A yard of 2 by 3 holds an area of 5, since 6 >= 5, but not a size of 3 by 2, as its width is
  // too small.
  bool Holds(float area) const { return Area() >= area; }
  bool Holds(engine::Vec2 size) const { return width >= size.x && depth >= size.y; }
};
BOOST_DESCRIBE_STRUCT(Yard, (), (width, depth))
LUA_VALUE(Yard);
// Read without parentheses, like a field: Client.Yard(2, 3).Area is 6.0.
LUA_VALUE_GET(Yard, Area);
// The numbers tell the two overloads apart, and the types at the end choose which one is meant.
LUA_VALUE_METHOD(1, Yard, Holds, float);
LUA_VALUE_METHOD(2, Yard, Holds, engine::Vec2);

class Garage;

class Car : public Object {
 public:
  struct Plate {
    std::string town = "X";
    int number = 1;
  };

  Car() { LUA_CONSTRUCTOR(Car); }
  // As number 2 this is "new#2" to Client.Replace. The speed is set before the macro, so a
  // replacement finds it set and can overwrite it.
  explicit Car(int speed) : speed(speed) { LUA_CONSTRUCTOR_N(2, Car, speed); }

  int Add(int a, int b) {
    LUA_METHOD(Add, a, b);
    return a + b;
  }
  // Each override has a macro of its own, so a replacement for a car's Sound leaves that of a
  // truck alone.
  virtual std::string Sound() const {
    LUA_METHOD(Sound);
    return "brum";
  }
  int onHonk(int times) {  // in camelCase, as the engine's handlers are
    LUA_METHOD(onHonk, times);
    return times;
  }
  // A plain call picks the overload by its arguments: 1 gives 2, and 'a' gives "a!". A name with a
  // number forces the choice, so Take#2 turns 5 into "5!".
  int Take(int number) {
    LUA_METHOD(Take, number);
    return number + 1;
  }
  std::string Take(const std::string& text) {
    LUA_METHOD_N(2, Take, text);
    return text + "!";
  }
  // Lua may give nil for the car, which arrives as an empty reference, or a table such as {speed =
  // 1}, from which a car is made.
  std::string Take(const Ref<Car>& car, float factor) {
    LUA_METHOD_N(3, Take, car, factor);
    return car ? "car" : "nil";
  }
  // For a plain table the keys decide: x and y alone make a point, a z makes a space even without
  // y, and width and height make an area.
  std::string Park(engine::Vec3 place) {
    LUA_METHOD(Park, place);
    return "space";
  }
  std::string Park(engine::Vec2 place) {
    LUA_METHOD_N(2, Park, place);
    return "point";
  }
  std::string Park(engine::Rect area) {
    LUA_METHOD_N(3, Park, area);
    return "area";
  }
  std::string Turn(engine::Vec3 place, float degrees) {
    LUA_METHOD(Turn, place, degrees);
    return "space";
  }
  std::string Turn(engine::Vec2 place, float degrees) {
    LUA_METHOD_N(2, Turn, place, degrees);
    return "point";
  }
  // The two outputs differ: head is only a result, while count is an argument as well.
  // Split('word', 4) therefore takes two values from Lua and gives back three: true, w, 5. Empty
  // text is allowed and gives an empty head and false.
  bool Split(const std::string& text, Out<std::string> head, int& count) {
    LUA_METHOD(Split, text, head, count);
    *head = text.substr(0, 1);
    ++count;
    return !text.empty();
  }
  // Lua gets the members of the tuple as separate results.
  std::tuple<int, std::string> Pair() {
    LUA_METHOD(Pair);
    return {4, "four"};
  }
  // Getter and setter share one name and look like a field to Lua; Client.Replace knows the getter
  // as get_Level.
  int Level() const {
    LUA_GET(Level);
    return level_;
  }
  void Level(int value) {
    LUA_SET(Level, value);
    level_ = value;
  }
  // Nils count, also at the end, so (1, nil, 'x', nil) gives 4. A table that is the sole argument
  // is spread out, so {1, 'x'} gives 2; beside another argument it counts as one value.
  static int Count(Rest all) {
    LUA_STATIC(Car, Count, all);
    return static_cast<int>(all.size());
  }
  // Static here, but Lua may also call it on a garage as if it were the garage's own method.
  static std::string Honk(const Ref<Garage>& garage, int times) {
    LUA_EXTENSION(Car, Honk, garage, times);
    return std::string(static_cast<size_t>(times), 'h');
  }
  void Fail() {
    LUA_METHOD(Fail);
    throw std::runtime_error("no petrol");
  }
  // Passing nil gives an empty delegate, and calling that yields 0 instead of failing.
  int Ask(const Delegate<int(int)>& question) {
    LUA_METHOD(Ask, question);
    return question(20);
  }
  // Plate can be described only at namespace scope, after Car is complete, so the body follows
  // there.
  Plate Number(Plate plate);

  int speed = 0;
  // Lua can read this, but an attempt to set it raises an error.
  const int seats = 4;
  std::vector<Wheel> wheels;
  std::map<int64_t, std::string> owners;
  Mood mood = Mood::Calm;
  engine::Vec3 place;
  Delegate<void(int)> whenSold;
  DelegateList<void(int)> OnDrive;
  DelegateList<void(engine::Vec2)> OnTurn;
  DelegateList<void(engine::Rect, bool)> OnLeave;
  Ref<Garage> garage;
  std::optional<std::string> note;
  // Shared by all tests of the process; the table of cases expects 5, so whoever changes it must
  // set it back.
  static inline int made = 5;
  BOOST_DESCRIBE_CLASS(Car, (Object),
                       (speed, seats, wheels, owners, mood, place, whenSold, OnDrive, OnTurn,
                        OnLeave, garage, note, made),
                       (), ())

 private:
  // Not described and private; the names given at the end of the file let Lua reach the oil within
  // it.
  struct Motor {
    int oil = 7;
  };
  int level_ = 1;
  Motor motor_;
};
BOOST_DESCRIBE_STRUCT(Car::Plate, (), (town, number))

Car::Plate Car::Number(Plate plate) {
  LUA_METHOD(Number, plate);
  plate.number *= 2;
  return plate;
}

class Truck : public Car {
 public:
  std::string Sound() const override {
    LUA_METHOD(Sound);
    return "BRUM";
  }
  std::string Park = "a yard";            // these cover methods of a car
  int Pair() const { LUA_GET(Pair, 6); }  // and `Split` below
  BOOST_DESCRIBE_CLASS(Truck, (Car), (Park), (), (load_))

 private:
  int load_ = 3;
};

// Calls a bound method from its constructor, at a time when a ferry is still no more than a boat.
class Boat : public Object {
 public:
  Boat() { Launch(); }
  void Launch() { LUA_METHOD(Launch); }
  BOOST_DESCRIBE_CLASS(Boat, (Object), (), (), ())
};
class Floating {  // a class that no description names
 public:
  virtual ~Floating() = default;
};
// The second base lies at another address within the object, so a reference to Floating must be
// converted properly on its way through Lua.
class Ferry : public Boat, public Floating {
 public:
  Ferry() { Load(1); }
  // Here `this` is converted to Floating before the comparison, so a ferry does recognise itself.
  bool Tows(const Ref<Floating>& other) {
    LUA_METHOD(Tows, other);
    return other && &*other != this;
  }
  void Load(int more) {
    LUA_METHOD(Load, more);
    cars += more;
  }
  // Changes the ferry and also reports through left, so a second run after a failure would show in
  // both: 10 cars less 3 must leave 7, not 4.
  bool Unload(int some, int& left) {
    LUA_METHOD(Unload, some, left);
    left = cars -= some;
    return true;
  }
  int cars = 0;
  BOOST_DESCRIBE_CLASS(Ferry, (Boat), (cars), (), ())
};

class Garage : public ModuleManager<Garage> {
 public:
  Ref<Car> Make(bool truck) {
    LUA_METHOD(Make, truck);
    return truck ? Ref<Car>(New<Truck>()) : New<Car>();
  }
  // Keeps the arguments as well as returning them, so a list with nils in it has to survive both
  // ways.
  Args Echo(const Args& args) {
    LUA_METHOD(Echo, args);
    last = args;
    return args;
  }
  Args last;
  BOOST_DESCRIBE_CLASS(Garage, (ModuleManager<Garage>), (last), (), ())
};
}  // namespace client
template class client::ModuleManager<client::Garage>;
template class client::ManagerBase<client::Garage>;
// Gives the private load a name that covers the Split of a car, so Client.Truck().Split reads 3.
LUA_FIELD(client::Truck, Split, load_);

namespace client {
namespace {

struct Case {
  const char* code;
  const char* expected;  // result after tostring; that of an error begins with "!"
};

class LuaCalls : public testing::TestWithParam<Case> {};

// Evaluates one expression and joins all its results with blanks. table.pack keeps the count in n,
// so nils in the middle or at the end are not lost. An error comes back as text after "!", which
// lets one table hold successes and failures alike.
std::string run(LuaState& state, const std::string& code) {
  state.Run(R"(
    car = car or Client.Car()
    function text(...)
      local parts = table.pack(...)
      for i = 1, parts.n do parts[i] = tostring(parts[i]) end
      return table.concat(parts, " ")
    end)",
            "helpers");
  try {
    return state.Run("return text(" + code + ")", "test").Get<std::string>(0);
  } catch (const LuaError& error) {
    return "!" + error.Text();
  }
}

TEST_P(LuaCalls, Answers) {
  LuaState state;
  EXPECT_EQ(run(state, GetParam().code), GetParam().expected);
}

// Some rules the cases pin down: fractions are cut towards zero, so 2.9 and -2.9 add up to 2 - 2 =
// 0; missing numbers are 0 and surplus arguments are ignored; a string is not taken for a number,
// even '1'. Messages name class, method and argument, where self is not counted. Arithmetic takes
// a table for a vector, with absent coordinates as 0, but refuses nil.
INSTANTIATE_TEST_SUITE_P(
    Table, LuaCalls,
    testing::Values(
        Case{"car:Add(2, 3)", "5"}, Case{"car:Add(2.9, -2.9)", "0"}, Case{"car:Add(2)", "2"},
        Case{"car:Add(1, 2, 3)", "3"},
        Case{"car:Add(1, {})", "!Car.Add: argument 2: a table where a number was expected"},
        Case{"car:Add('1')", "!Car.Add: argument 1: a string where a number was expected"},
        Case{"car['Take#3'](car, car, '1')",
             "!Car.Take: argument 2: a string where a number was expected"},
        Case{"car.Add({}, 1)", "!Car.Add: a table where a Car was expected"},
        Case{"car.Add(io.stdout, 1)", "!Car.Add: a userdata where a Car was expected"},
        Case{"Client.Truck():Sound()", "BRUM"}, Case{"Client.Truck().Park", "a yard"},
        Case{"Client.Truck().Pair", "6"}, Case{"Client.Truck().Split", "3"},
        Case{"car:Take(1)", "2"}, Case{"car:Take('a')", "a!"}, Case{"car['Take#2'](car, 5)", "5!"},
        Case{"car:Take(car, 1)", "car"}, Case{"car:Take({speed = 1}, 1)", "car"},
        Case{"car:Park {x = 1, y = 2}", "point"}, Case{"car:Park {x = 1, y = 2, z = 3}", "space"},
        Case{"car:Park {x = 1, y = 2, width = 3, height = 4}", "area"},
        Case{"car:Park {x = 1, z = 3}", "space"},
        Case{"car:Park(Client.engine.Vec2(1, 2))", "point"},
        Case{"car:Turn(Client.engine.Vec2(1, 2), 90)", "point"}, Case{"car:Take(nil, 1)", "nil"},
        Case{"car:Split('word', 4)", "true w 5"}, Case{"car:Pair()", "4 four"},
        Case{"car.Level", "1"}, Case{"Client.Car.Count(1, nil, 'x', nil)", "4"},
        Case{"Client.Car.Count({1, 'x'}), Client.Car.Count({1, 2, 3}, 'x')", "2 2"},
        Case{"Client.Garage.Instance:Honk(3)", "hhh"},
        Case{"Client.Car.Honk(Client.Garage.Instance, 2)", "hh"},
        Case{"car:Fail()", "!Car.Fail: no petrol"},
        Case{"pcall(car.Fail, car)", "false Car.Fail: no petrol"},
        Case{"car:Ask(function(n) return n * 2 end)", "40"}, Case{"car:Ask(nil)", "0"},
        Case{"car:Number({town = 'Y', other = 1}).number", "2"},
        Case{"car:Number(Client.Car.Plate()).town", "X"}, Case{"Client.Car(9).speed", "9"},
        Case{"car.seats", "4"}, Case{"Client.Car.made", "5"}, Case{"Client.Mood.Angry", "7"},
        Case{"car.nothing", "nil"}, Case{"Client.Nothing", "nil"},
        Case{"Client.Garage.Instance == Client.Garage.Instance", "true"},
        Case{"Client.TypeOf(Client.Garage.Instance:Make(true)) == Client.Truck", "true"},
        Case{"tostring(Client.TypeOf(car))", "Car"},
        Case{"(function() for name in pairs(Client.GameAction) do if name == 'DelayAction' then "
             "return name end end end)()",
             "DelayAction"},
        Case{"Client.Is(Client.Truck(), Client.Car), Client.Is(car, Client.Truck)", "true false"},
        Case{"Client.IsNull(nil), Client.IsNull(car), Client.IsNull(1)", "true false false"},
        Case{"(Client.engine.Vec3(1, 2, 3) + {x = 1}).x", "2.0"},
        Case{"Client.engine.Vec3(1, 2, 3) + nil",
             "!engine.Vec3: nil where a engine.Vec3 was expected"},
        Case{"(2 * Client.engine.Vec3(1, 2, 3)).z", "6.0"},
        Case{"(Client.engine.Vec3(49, 2, 3) / 49).x, (-Client.engine.Vec2i(1, 2)).y", "1.0 -2"},
        Case{"(pcall(function() return Client.engine.Vec2i(1, 2) / 2 end))", "false"},
        Case{"Client.engine.Vec3(1, 2, 3) == Client.engine.Vec3(1, 2, 3)", "true"},
        Case{"Client.Yard(2, 3).Area, Client.Yard(2, 3).nothing", "6.0 nil"},
        Case{"Client.Yard(2, 3):Holds(5), Client.Yard(2, 3):Holds(Client.engine.Vec2(3, 2))",
             "true false"},
        Case{"#Client.Garage.Instance:Echo({1, 2})", "2"},
        Case{"Client.Garage.Instance:Echo(table.pack(1, nil, 3, nil)).n", "4"}));

TEST(LuaBinding, TablesBecomeObjectsWhereDataIsWanted) {
  LuaState state;
  state.Run("function order() return {speed = 5, wheels = {{size = 9}}} end", "test");
  Ref<Truck> truck = state.Call("order", {})->Get<Ref<Truck>>(0);
  EXPECT_EQ(truck->speed, 5);
  EXPECT_EQ(truck->wheels.at(0).size, 9);
  // The same table is refused where a manager is wanted.
  EXPECT_THROW(state.Call("order", {})->Get<Ref<Garage>>(0), WrongKind);
}

// The event is raised by C++ code that Lua called, and its listener must be able to read the
// message's fields. The listener is removed in the same run because the event manager is not part
// of this state.
TEST(LuaBinding, TheRulesReadWhatTheClientsEventsCarry) {
  LuaState state;
  state.Run(R"(
    local events = Client.EventManager.Instance
    events:AddListener(Client.EEventType.ControlAdditiveSceneCam, function(message)
      visible = message.visible
    end)
    Client.GameUtility.ControlAddtiveSceneCamera(true)
    events:ClearListeners()
  )",
            "test");
  EXPECT_TRUE(state.Global<bool>("visible"));
}

TEST(LuaBinding, TwoMethodsOfOneNumberStopTheStart) {
  LuaState();  // takes in all other methods first
  // Claims number 2 of Car's Take, which the overload for text has already. It is static because
  // join takes it by reference and the entry must outlive this body.
  static lua::Method twin{{},
                          nullptr,
                          "Take",
                          lua::Sort::Method,
                          2,
                          &lua::classOf<Car>,
                          &lua::describeFields<Car>,
                          &lua::Form<void>::signature,
                          nullptr,
                          nullptr};
  lua::join(twin);
  try {
    LuaState();
    FAIL();
  } catch (const engine::Error& error) {
    // The message must name class, method and number, so that the clash can be found.
    EXPECT_THAT(error.what(), testing::HasSubstr("Car.Take #2"));
  }
}

// Setting a field of the car writes through to the C++ object. Reading a list of records makes a
// copy, so setting size to 99 on car.wheels[1] changes that copy and the car's own wheel keeps 5.
TEST(LuaBinding, FieldsAreLiveAndRecordsAreCopies) {
  LuaState state;
  Ref<Car> car = New<Car>(7);
  state.SetGlobal("car", car);
  state.Run(R"(
    assert(car.speed == 7)
    car.speed = 8
    car.wheels = {{size = 5}, {maker = 'w'}}
    car.wheels[1].size = 99
    car.owners = {[2^53 + 1 | 0] = 'a', [1] = 'b'}
    car.mood = Client.Mood.Angry
    car.place = {x = 1}
    car.note = 'n'
    car.Level = 4
    car.whenSold = function(price) sold = price end
    heard = 0
    listener = function(km) heard = heard + km end
    car.OnDrive:Add(listener)
    Client.Car.made = 6
    assert(not pcall(function() car.seats = 1 end))
    assert(not pcall(function() car.nosuch = 1 end))
  )",
            "test");
  EXPECT_EQ(car->speed, 8);
  ASSERT_EQ(car->wheels.size(), 2u);
  EXPECT_EQ(car->wheels[0].size, 5);
  EXPECT_EQ(car->wheels[1].maker, "w");
  EXPECT_EQ(car->owners.size(), 2u);
  EXPECT_EQ(car->mood, Mood::Angry);
  EXPECT_EQ(car->place.x, 1);
  EXPECT_EQ(car->note, "n");
  EXPECT_EQ(car->Level(), 4);
  EXPECT_EQ(Car::made, 6);
  // Back to the value that other tests expect.
  Car::made = 5;
  car->whenSold(300);
  EXPECT_EQ(state.Global<int>("sold"), 300);
  car->OnDrive(5);
  // Removal has to recognise the function that was added. The listener hears 5 from C++ and 2 from
  // Lua, and misses the last 5, which makes 7.
  state.Run("car.OnDrive:Invoke(2) car.OnDrive:RemoveListener(listener)", "test");
  state.Run("car.note = nil car.whenSold = nil", "test");
  car->OnDrive(5);
  EXPECT_EQ(state.Global<int>("heard"), 7);
  EXPECT_FALSE(car->note);
  EXPECT_FALSE(car->whenSold);
}

TEST(LuaBinding, WhoAddsNoListenerIsTold) {
  LuaState state;
  state.SetGlobal("car", New<Car>());
  state.Run("function print(line) told = line end\ncar.OnDrive:Add(nil)", "test");
  EXPECT_EQ(state.Global<std::string>("told"), "test:2: nil is no listener, so nobody hears this");
}

// The loop reads the name twice and the messages are strung together, so a second report would
// show in the text.
TEST(LuaBinding, AMisspeltConstantIsToldOnce) {
  LuaState state;
  state.Run(
      "function print(line) told = (told or '') .. line end\n"
      "for _ = 1, 2 do local weekend = Client.Car.Sonday end",
      "test");
  EXPECT_EQ(state.Global<std::string>("told"), "test:2: Car has no Sonday");
}

// Lua not only listens but also raises these events, with structs as arguments: turned is the y of
// the vector, and left is the width of the area.
TEST(LuaBinding, RulesRaiseEventsWithWhateverTheyCarry) {
  LuaState state;
  state.SetGlobal("car", New<Car>());
  state.Run(R"(
    car.OnTurn:Add(function(way) turned = way.y end)
    car.OnLeave:Add(function(area, isFar) left = isFar and area.width end)
    car.OnTurn:Invoke(Client.engine.Vec2(1, 2))
    car.OnLeave:Invoke(Client.engine.Rect(0, 0, 5, 6), true)
  )",
            "test");
  EXPECT_EQ(state.Global<int>("turned"), 2);
  EXPECT_EQ(state.Global<int>("left"), 5);
}

TEST(LuaBinding, PrivateFieldsHaveNamesForTheRules) {
  LuaState state;
  Ref<Car> truck = New<Truck>();
  state.SetGlobal("car", truck);
  // Level 1 plus oil 7 gives 8. Writing the oil must reach the motor inside the car, not a copy of
  // it.
  state.Run("car._level = car._level + car._oil  car._oil = 0  oil = car._oil", "test");
  EXPECT_EQ(truck->Level(), 8);
  EXPECT_EQ(state.Global<int>("oil"), 0);
}

// The error of the first listener must neither stop the second nor reach the C++ code that raised
// the event.
TEST(LuaBinding, AListenerThatFailsCostsItsOwnCallAlone) {
  LuaState state;
  Ref<Car> car = New<Car>();
  state.SetGlobal("car", car);
  state.Run(R"(
    car.OnDrive:Add(function() error('no ears') end)
    car.OnDrive:Add(function(km) heard = km end)
  )",
            "test");
  car->OnDrive(5);
  EXPECT_EQ(state.Global<int>("heard"), 5);
}

// Replacements count for calls from C++ too. They take the values a caller passes in and return
// the result first, then the outputs in order: Split gets no head, but returns true, 'H' and the
// count.
TEST(LuaBinding, ReplacesAMethodUntilItIsTakenAwayOrTheStateGoes) {
  Ref<Car> car = New<Car>();
  Ref<Truck> truck = New<Truck>();
  {
    LuaState state;
    state.SetGlobal("truck", truck);
    state.Run(R"(
      Client.Replace(Client.Car, 'Add', function(self, a, b) return a * b + self.speed end)
      Client.Replace(Client.Car, 'Sound', function() return 'quiet' end)
      Client.Replace(Client.Car, 'Take#2', function(self, text) return text .. '?' end)
      Client.Replace(Client.Car, 'get_Level', function() return 77 end)
      Client.Replace(Client.Car, 'new#2', function(self, speed) self.speed = speed * 2 end)
      Client.Replace(Client.Car, 'Split', function(self, text, count) return true, 'H', count + 10 end)
      Client.Replace(Client.Garage, 'Pause', function() paused = true end)
      other = Client.Garage()
      assert(not pcall(Client.Replace, Client.Car, 'Nothing', print))
    )",
              "test");
    // 2 * 3 plus a speed of 0; the truck answers the same, since it inherits Add.
    EXPECT_EQ(car->Add(2, 3), 6);
    EXPECT_EQ(truck->Add(2, 3), 6);
    EXPECT_EQ(car->Sound(), "quiet");
    EXPECT_EQ(truck->Sound(), "BRUM");
    EXPECT_EQ(car->Take("a"), "a?");
    EXPECT_EQ(car->Take(1), 2);
    EXPECT_EQ(car->Level(), 77);
    // The replaced constructor gets 4 and sets the speed to 8.
    EXPECT_EQ(New<Car>(4)->speed, 8);
    std::string head;
    int count = 1;
    EXPECT_TRUE(car->Split("x", head, count));
    EXPECT_EQ(head, "H");
    EXPECT_EQ(count, 11);
    Garage::Instance()->Pause();
    EXPECT_TRUE(state.Global<bool>("paused"));
    // Even the access to the singleton can be replaced; it must be given back, or later code would
    // get the other garage.
    state.Run("Client.Replace(Client.Garage, 'get_Instance', function() return other end)", "test");
    EXPECT_EQ(Garage::Instance(), state.Global<Ref<Garage>>("other"));
    state.Run("Client.Replace(Client.Garage, 'get_Instance', nil)", "test");
    EXPECT_EQ(Garage::Instance(), Garage::InstanceIfAlive());
    state.Run("Client.Replace(Client.Car, 'Add', nil)", "test");
    EXPECT_EQ(car->Add(2, 3), 5);
    state.Run("Client.Replace(Client.Car, 'Add', function() return 1 end)", "test");
    EXPECT_EQ(car->Add(2, 3), 1);
  }
  // The last replacement was still in place when the state ended, and its end alone restored the
  // method.
  EXPECT_EQ(car->Add(2, 3), 5);
  EXPECT_EQ(car->Sound(), "brum");
}

// When a replacement fails, the caller must still get the work of the method, done exactly once.
// If the replacement had called the original before failing, that run counts; if not, the method
// runs now.
TEST(LuaBinding, WhereAReplacementFailsTheMethodDoesItItselfAndOnce) {
  LuaState state;
  // In turn: failure before any work, after the work, after work on another ferry, which must not
  // count for this one, and a call to itself without end.
  for (const char* fails : {
           "error('broken')", "own(self, more) error('broken')",
           "pcall(own, Client.Ferry(), more) error('broken')",
           "self:Load(more) self:Load(more)",  // the replaced method calls itself without end
       }) {
    SCOPED_TRACE(fails);
    Ref<Ferry> ferry = New<Ferry>();
    state.Run("own = Client.Replace(Client.Ferry, 'Load', function(self, more) " +
                  std::string(fails) + " end)",
              "test");
    ferry->Load(2);
    // The constructor loads 1 and the call 2, in all four cases. Work done twice would give 5, and
    // work left out 1.
    EXPECT_EQ(ferry->cars, 3);
    state.Run("Client.Replace(Client.Ferry, 'Load', nil)", "test");
  }
  Ref<Car> car = New<Car>();
  // An error, an answer of the wrong kind and an error after the original has run all end in the
  // method's own sum.
  for (const char* answer : {"error('broken')", "return {}", "return own(self, a, b) + nothing"}) {
    state.Run("own = Client.Replace(Client.Car, 'Add', function(self, a, b) " +
                  std::string(answer) + " end)",
              "test");
    EXPECT_EQ(car->Add(2, 3), 5) << answer;
  }
  Ref<Ferry> ferry = New<Ferry>();
  ferry->Load(9);
  state.Run(R"(
    own = Client.Replace(Client.Ferry, 'Unload', function(self, some, left)
      own(self, some, left)
      error('broken')
    end)
  )",
            "test");
  int left = 0;
  EXPECT_TRUE(ferry->Unload(3, left));
  // Unload had run before the error, so its output is kept: 1 + 9 - 3 = 7.
  EXPECT_EQ(left, 7);
  EXPECT_EQ(ferry->cars, 7);
  // A method that fails without the rules fails with their replacement, too.
  state.Run("own = Client.Replace(Client.Car, 'Fail', function(self) own(self) end)", "test");
  // Here the original itself fails, so there is no result to fall back on and the error reaches
  // the caller.
  EXPECT_THROW(car->Fail(), LuaError);
}

// Both spellings lead to one method, so a replacement made under one is also in force under the
// other.
TEST(LuaBinding, HandlersOfTheEngineHaveTheNamesOfAllMethods) {
  LuaState state;
  state.Run(R"(
    local car = Client.Car()
    assert(car:OnHonk(2) == 2 and car:onHonk(2) == 2)
    Client.Replace(Client.Car, 'OnHonk', function(self, times) return times * 10 end)
    assert(car:OnHonk(2) == 20 and car:onHonk(2) == 20)
    Client.Replace(Client.Car, 'OnHonk', nil)
    assert(car:OnHonk(2) == 2)
  )",
            "test");
}

// Add is inherited, yet it can be replaced for trucks without touching cars. Split can be replaced
// on a truck too, although a field covers that name when a truck is read.
TEST(LuaBinding, ReplacesAMethodForOneClassAlone) {
  LuaState state;
  Ref<Car> car = New<Car>();
  Ref<Truck> truck = New<Truck>();
  state.Run(R"(
    Client.Replace(Client.Truck, 'Add', function(self, a, b) return a - b end)
    own = Client.Replace(Client.Truck, 'Split', function(self, text, count) return own(self, text .. '!', count) end)
  )",
            "test");
  EXPECT_EQ(truck->Add(2, 3), -1);
  EXPECT_EQ(car->Add(2, 3), 5);
  std::string head, same;
  int count = 1, sameCount = 1;
  // The truck's replacement adds "!" and calls the original, so it must match a car that is given
  // "x!", with outputs and all.
  EXPECT_EQ(truck->Split("x", head, count), car->Split("x!", same, sameCount));
  EXPECT_EQ(head, same);
  EXPECT_EQ(count, sameCount);

  // The replacement for the nearest class counts, whichever came first.
  state.Run("Client.Replace(Client.Car, 'Add', function() return 0 end)", "test");
  EXPECT_EQ(truck->Add(2, 3), -1);
  EXPECT_EQ(car->Add(2, 3), 0);
  // Taking away the nearer replacement uncovers the one for Car, which gives 0; once that has gone
  // as well, the sum is back.
  state.Run("Client.Replace(Client.Truck, 'Add', nil)", "test");
  EXPECT_EQ(truck->Add(2, 3), 0);
  state.Run("Client.Replace(Client.Car, 'Add', nil)", "test");
  EXPECT_EQ(truck->Add(2, 3), 5);
}

// What Client.Replace returns runs the original body of that very class. It neither enters the
// replacement again nor goes on to an override: ofCar called with a truck answers "brum", with no
// "!" and not "BRUM".
TEST(LuaBinding, AReplacementReachesTheMethodsOwnBodyAlsoWhereAClassHasAnother) {
  LuaState state;
  Ref<Truck> truck = New<Truck>();
  state.Run(R"(
    local own
    own = Client.Replace(Client.Truck, 'Sound', function(self) return own(self) .. '?' end)
    ofCar = Client.Replace(Client.Car, 'Sound', function(self) return ofCar(self) .. '!' end)
  )",
            "test");
  EXPECT_EQ(New<Car>()->Sound(), "brum!");
  EXPECT_EQ(truck->Sound(), "BRUM?");
  EXPECT_EQ(state.Call("ofCar", {truck})->Get<std::string>(0), "brum");
}

// Lua first meets the object inside the constructor of Boat, when its type is not yet Ferry. The
// reference kept in seen must still turn into a full ferry afterwards, and it keeps the object
// alive once New's own reference is gone.
TEST(LuaBinding, ReplacedStepsOfAConstructorKnowWhatTheObjectHasBecome) {
  LuaState state;
  state.Run(R"(
    local launch, load
    launch = Client.Replace(Client.Boat, 'Launch', function(self) seen = self return launch(self) end)
    load = Client.Replace(Client.Ferry, 'Load', function(self, more) return load(self, more) end)
  )",
            "test");
  EXPECT_EQ(New<Ferry>()->cars, 1);
  // One car from the constructor and two more make 3.
  state.Run("seen:Load(2) assert(seen.cars == 3 and Client.TypeOf(seen) == Client.Ferry)", "test");
}

// Floating has no description, so Lua cannot look into it, but must pass it back to the original
// unchanged, including which object it is.
TEST(LuaBinding, ReplacementsHandOnWhatNoDescriptionNames) {
  LuaState state;
  state.Run(
      "own = Client.Replace(Client.Ferry, 'Tows', function(self, other) return own(self, other) "
      "end)",
      "test");
  Ref<Ferry> ferry = New<Ferry>();
  EXPECT_TRUE(ferry->Tows(New<Ferry>()));
  EXPECT_FALSE(ferry->Tows(ferry));
}

// Delegates and tables from Lua may be held by C++ longer than the state lives. They must then
// turn empty and answer with 0 instead of reaching into a state that is gone.
TEST(LuaBinding, NothingIsLeftAfterTeardown) {
  Delegate<int(int)> kept;
  LuaTable table;
  Ref<Car> car = New<Car>();
  {
    LuaState state;
    kept = state.Run("return function(n) return n + 1 end", "test").Get<Delegate<int(int)>>(0);
    EXPECT_EQ(kept(1), 2);
    table = state.NewTable(std::vector<int>{5, 7});
    // Positions count from 1, as in Lua.
    EXPECT_EQ(table.Get<int>(2), 7);
    EXPECT_EQ(table.Length(), 2);
    state.SetGlobal("car", car);
    state.Run("Client.Replace(Client.Car, 'Add', function() return 0 end)", "test");
    LuaState::Counts counts = LuaState::Stats();
    // One of each: the car, the kept delegate, the table and the function in place of Add, which
    // counts as a replacement and not among the functions.
    EXPECT_EQ(counts.userdata, 1);
    EXPECT_EQ(counts.functions, 1);
    EXPECT_EQ(counts.tables, 1);
    EXPECT_EQ(counts.replacements, 1);
  }
  LuaState::Counts counts = LuaState::Stats();
  EXPECT_EQ(counts.userdata + counts.functions + counts.tables + counts.replacements, 0);
  EXPECT_EQ(kept(1), 0);
  EXPECT_FALSE(kept);
  EXPECT_FALSE(table);
  EXPECT_EQ(table.Get<int>(2), 0);
}

// The path is looked up anew at each call, so a function put in its place later is the one that
// runs.
TEST(LuaBinding, CallsByNameFindWhatStandsThereNow) {
  LuaState state;
  state.Run("A = { B = { f = function(a, b) return a + b, 'more' end, n = 1 } }", "test");
  EXPECT_EQ(state.Call("A.B.f", {1, 2})->size(), 2u);
  EXPECT_EQ(state.Call("A.B.f", {1, 2})->Get<int>(0), 3);
  state.Run("A.B.f = function() return {x = 2} end", "test");
  EXPECT_EQ(state.Call("A.B.f", {})->Get<engine::Vec3>(0).x, 2);
  // If the last name is missing or holds no function, the result is empty. A gap earlier in the
  // path, such as A.C, is an error.
  EXPECT_FALSE(state.Call("A.B.g", {}));
  EXPECT_FALSE(state.Call("A.B.n", {}));
  EXPECT_FALSE(state.Call("A.g", {}));
  EXPECT_THROW(state.Call("A.C.g", {}), LuaError);
  // Besides a path, an expression that yields a function will do.
  EXPECT_EQ(state.Call("(function() return 5 end)", {})->Get<int>(0), 5);
}

}  // namespace
}  // namespace client

LUA_FIELD(client::Car, _level, level_);
// The last argument leads on from motor_ to its oil, so Lua sees one plain number.
LUA_FIELD(client::Car, _oil, motor_, &client::Car::Motor::oil);
