-- Calls every method of every class, on objects of all classes, with arguments that mostly make no
-- sense. After a crash the last line of called.txt names the method that was too much. `names` and
-- `folder` stand before this text.
local called = io.open(folder .. "/called.txt", "w")
called:setvbuf("no")
local ends = { Quit = true, QuitGame = true }  -- these methods end the application

local classes, objects, calls = {}, {}, 0
local function call(name, f, ...)
  called:write(name, "\n")
  calls = calls + 1
  return select(2, pcall(f, ...))
end
local function keep(class, object)
  if type(object) == "userdata" then table.insert(objects, { class, object }) end
end
for _, name in ipairs(names) do
  local class = Client
  for word in name:gmatch("[^.]+") do class = class[word] end
  table.insert(classes, { name, class })
  keep(name, call(name, class))
  keep(name, call(name .. ".Instance", function() return class.Instance end))
end
local node = Client.NodeObjectManager.Instance:Spawn()
keep("engine.SceneObject", node)
keep("engine.Transform", node:transform())

-- Lists of five equal arguments, one for each kind of value.
local kinds = { -1, 3, 0.5, "x", {}, node, function() error("called back") end, false }
local function callAll(name, members, ...)
  local inOrder = {}
  for member in pairs(members) do table.insert(inOrder, member) end
  table.sort(inOrder)
  for _, member in ipairs(inOrder) do
    local f = members[member]
    if type(f) == "function" and not ends[member] then
      call(name .. "." .. member, f, ...)
      for _, kind in ipairs(kinds) do
        local arguments = table.pack(...)
        for _ = 1, 5 do table.insert(arguments, kind) end
        call(name .. "." .. member, f, table.unpack(arguments))
      end
    end
  end
end
for _, class in ipairs(classes) do callAll(class[1], class[2]) end
for _, object in ipairs(objects) do
  local _, members = debug.getupvalue(debug.getmetatable(object[2]).__index, 1)
  callAll(object[1], members, object[2])
end
print(calls .. " calls survived")
