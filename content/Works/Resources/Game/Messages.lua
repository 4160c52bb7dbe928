-- The types of the server's messages: Messages.proto, compiled. That file tells how.
local pb = require("pb")
pb.load(Client.Crypt.Base64Decode("ClkKDk1lc3NhZ2VzLnByb3RvEgZzYW1wbGUiNwoFTWFyY2gSEgoEYXJteRgBIAEoCVIEYXJteRIMCgF4GAIgASgFUgF4EgwKAXkYAyABKAVSAXliBnByb3RvMw=="))

-- The type of each message, by its number.
return { [1001] = "sample.March" }
