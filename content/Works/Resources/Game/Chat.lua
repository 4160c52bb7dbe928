-- Says hello in a chat room, and shows what others say. Each answer of the service comes as an event.
Chat = Chat or { events = {} }

local service = Client.YIMSDKManager.GetInstance()
local room = 17

function Chat.Start()
  Client.SDKManager.Instance:SetUserInfo(42, 3)   -- the player and his server group
  service:Login()
end

local events, key = Chat.events, Client.LuaEventKey

events[key.OnYIMSDKLogin] = function(loggedIn, errorCode)
  if loggedIn and errorCode == 0 then service:JoinChatRoom(room) end
end

events[key.OnYIMSDKJoinRoom] = function(errorCode, joined)
  if errorCode == 0 then service:SendTextMessage(joined, Client.engine.ChatType.Room, "Hello", "") end
end

events[key.OnYIMSDKSendMesStatus] = function(request, errorCode)
  if errorCode ~= 0 then print("Message " .. request .. " wasn't sent: error " .. errorCode) end
end

events[key.OnYIMSDKRecMessage] = function(message)
  print("Player " .. message.senderID .. " says: " .. message.text)
end
