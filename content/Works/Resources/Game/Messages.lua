-- The types of the server's messages: Messages.proto, compiled. That file tells how.
local pb = require("pb")
pb.load(Client.Crypt.Base64Decode("ClAKDk1lc3NhZ2VzLnByb3RvEgZzYW1wbGUiLgoEQ2hhdBISCgRmcm9tGAEgASgJUgRmcm9tEhIKBHRleHQYAiABKAlSBHRleHRiBnByb3RvMw=="))

-- Each type by its message number.
return { [1001] = "sample.Chat" }
