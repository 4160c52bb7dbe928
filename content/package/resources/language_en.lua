-- English texts by key. "Game.SetLanguageType" chooses the table.
return {
  hello = "Welcome, commander",
  server_busy = "The server is busy. Try again later.",
}
