-- Says hello in a chat room, and shows what others say. Each answer of the service comes as an event.
Chat = Chat or { events = {} }

local service = Client.YIMSDKManager.GetInstance()
local room = 17

function Chat.Start()
  Client.SDKManager.Instance:SetUserInfo(42, 3)   -- uid of the player, and his server group
  service:Login()
end

-- Requests that fail over a bad line are made again, later each time.
local pause, longest = 1, 60
local function TryAgain(action)
  Game.After(pause, action)
  pause = math.min(2 * pause, longest)
end

local events, key = Chat.events, Client.LuaEventKey
local isLogin = { [0] = true, [7] = true }   -- a login succeeds with 0, or with 7 if the player was logged in already

events[key.OnYIMSDKLogin] = function(isAnswer, errorCode)
  if not isAnswer then return end   -- the player has logged out
  if isLogin[errorCode] then return service:JoinChatRoom(room) end
  TryAgain(function() service:Login() end)
end

events[key.OnYIMSDKJoinRoom] = function(errorCode, joined)
  if errorCode ~= 0 then return TryAgain(function() service:JoinChatRoom(room) end) end
  pause = 1
  service:SendTextMessage(joined, Client.engine.ChatType.Room, "Hello", "")
end

events[key.OnYIMSDKSendMesStatus] = function(request, errorCode)
  if errorCode ~= 0 then Game.Say("Message %s wasn't sent: error %s", request, errorCode) end
end

events[key.OnYIMSDKRecMessage] = function(message)
  Game.Say("Player %s says: %s", message.senderID, message.text)
end
