-- Says hello in a chat room, and shows what others say. Each answer of the service comes as an event.
Chat = Chat or { events = {} }

local service = Client.YIMSDKManager.GetInstance()
local room = 17

function Chat.Start()
  Client.SDKManager.Instance:SetUserInfo(42, 3)   -- the player and his server group
  service:Login()
end

-- What fails over a bad line is tried again, later each time.
local pause, longest = 1, 60
local function TryAgain(action)
  Game.After(pause, action)
  pause = math.min(2 * pause, longest)
end

local events, key = Chat.events, Client.LuaEventKey
local isLogin = { [0] = true, [7] = true }   -- the latter if he was logged in already

events[key.OnYIMSDKLogin] = function(isAnswer, errorCode)
  if not isAnswer then return end   -- he has logged out
  if isLogin[errorCode] then return service:JoinChatRoom(room) end
  TryAgain(function() service:Login() end)
end

events[key.OnYIMSDKJoinRoom] = function(errorCode, joined)
  if errorCode ~= 0 then return TryAgain(function() service:JoinChatRoom(room) end) end
  pause = 1
  service:SendTextMessage(joined, Client.engine.ChatType.Room, "Hello", "")
end

events[key.OnYIMSDKSendMesStatus] = function(request, errorCode)
  if errorCode ~= 0 then print("Message " .. request .. " wasn't sent: error " .. errorCode) end
end

events[key.OnYIMSDKRecMessage] = function(message)
  print("Player " .. message.senderID .. " says: " .. message.text)
end
