-- What the areas share; answers_test.cpp runs this file. It plays a story that the seed decides. At one of its events the
-- rules do a deed, within the call or some frames later, and when all has come to rest, the run tells how things are.
local env = os.getenv
-- The game runs 20 frames a second.
Vec2, Vec3, Input, Frames = Client.engine.Vec2, Client.engine.Vec3, Client.engine.Input, Game.Frames
world, home = Client.BigWorldManager.Instance, GetPlayerPos()

-- Random numbers of a step of the story: the same ones, whatever was drawn before.
local state
local function Begin(step) state = tonumber(env("SEED")) * 1000 + step end
function R(count)   -- a random number from 1 to count
  state = state + 0x9E3779B97F4A7C15
  local mixed = (state ~ state >> 30) * 0xBF58476D1CE4E5B9
  return ((mixed ~ mixed >> 27) * 0x94D049BB133111EB >> 33) % count + 1
end
function Pick(list) return list[R(#list)] end
function Chance(one) return R(one) == 1 end   -- true once in so many calls

-- What an area brings, by names: acts of the story, which may wait, and deeds of the rules, which may not and get the
-- event's values. Both() takes what is either.
acts, deeds = {}, {}
function Both(name, act) acts[name], deeds[name] = act, act end

local counts, plays = {}, false   -- how many events of each name came so far; whether the story goes on
local function Text(...)
  local all = table.pack(...)
  for i = 1, all.n do all[i] = type(all[i]) == "table" and "…" or tostring(all[i]) end
  return table.concat(all, " ")
end
local function Answer(...)
  local kept = state
  Begin(999)
  print("DEED", env("DEED"), pcall(deeds[env("DEED")], ...))
  state = kept
end
local function Happen(event, ...)
  if not plays then return end
  print("TOLD", event, Text(...))
  counts[event] = (counts[event] or 0) + 1
  if event ~= env("EVENT") or counts[event] ~= tonumber(env("NUMBER")) then return end
  local delay, values = tonumber(env("DELAY")), table.pack(...)
  if delay == 0 then return Answer(...) end
  Client.TaskManager.CreateTask(function()
    Frames(delay)
    Answer(table.unpack(values, 1, values.n))
  end)
end
-- Hears an event, after what the rules do with it anyway.
function Hear(event, own)
  return function(...)
    if own then own(...) end
    Happen(event, ...)
  end
end
-- All numbered events. `told` has the latest values of each by the first one, which is also its `last`.
told = {}
function HearWorld()
  local spared = { InitAllMapLoaded = true, OnLoginReturn = true, OnLoginFail = true, OnOrientationChange = true }
  for name, id in pairs(Client.LuaEventKey) do
    local own, news = World.events[id], {}
    told[name] = news
    if not spared[name] then   -- Game.lua answers the events that are spared
      World.events[id] = Hear(name, function(first, ...)
        if type(first) ~= "table" then news[first or 0], news.last = Text(...), first end
        if own then own(first, ...) end
      end)
    end
  end
end

-- Fingers rest before and after all that they do, so that late answers come in between, too.
local function Lift(fingers)
  for _, finger in ipairs(fingers) do Input.lift(finger) end
  Frames(6)
end
function Tap(place)
  local finger = Input.press(place)
  Frames(6)
  Lift { finger }
end
function Drag(...)   -- each finger from its first place to its second one
  local fingers, ways = {}, { ... }
  for i, way in ipairs(ways) do fingers[i] = Input.press(way[1]) end
  Frames(12)   -- long enough for a castle's troops
  for step = 1, 20 do
    for i, way in ipairs(ways) do Input.move(fingers[i], way[1] + (way[2] - way[1]) * (step / 20)) end
    Frames(1)
  end
  Frames(6)
  Lift(fingers)
end

-- Tells how things are. What is seen is only compared from the same place, if an area prints one after FROM.
function Tell(what, value) print("REST", what, value) end
function See(what) print("SEEN", what, true) end

-- What Look() finds under the same key for a whole second, and not only for a moment.
function Lasting(Look)
  local all = Look()
  for _ = 1, 10 do
    Frames(2)
    local now = Look()
    for key in pairs(all) do all[key] = now[key] end
  end
  return all
end
function TellPicture()
  local function Look()
    local all, camera = {}, ""
    for _, line in ipairs(Client.engine.Rendering.record()) do
      camera = line:match("^%S.*") or camera
      local names = line:match("^    draw [^:]+: (.*)") or ""
      for name in names:gmatch("[^, ][^,]*") do   -- clouds have none, and drift
        all[camera .. " draws " .. name:gsub("%(Clone%)", "")] = true
      end
    end
    return all
  end
  for name in pairs(Lasting(Look)) do See(name) end
end
local sounds = {}
Client.engine.Sounds.listen(function(event) sounds[event.sound] = event.starts and event.clip or nil end)
function TellSounds()
  local function Listen()
    local all = {}
    for number, clip in pairs(sounds) do all[number] = clip end
    return all
  end
  for _, clip in pairs(Lasting(Listen)) do See("sound " .. clip) end
end

-- enter() prepares the story, and look() tells how all is at its end.
function Play(enter, look)
  local function Story()
    while not World.ready do Frames(1) end
    Begin(0)
    enter()
    plays = true
    local names = {}
    for name in pairs(acts) do table.insert(names, name) end
    table.sort(names)
    for step = 1, 12 do
      Begin(step)
      local name = Pick(names)
      print("ACT", name)
      acts[name]()
      Begin(step)
      Frames(5 + R(20))   -- late answers come before the next act
    end
    plays = false
    Frames(200)
    look()
  end
  Client.TaskManager.CreateTask(function()
    local fine, problem = pcall(Story)
    if not fine then print("FAILS", problem) end
    for event, count in pairs(counts) do print("EVENT", event, count) end
    for deed in pairs(deeds) do print("CAN", deed) end
    Client.SDKManager.Instance:QuitGame()
  end)
end

dofile(env("HERE") .. "/" .. env("AREA") .. ".lua")
