-- Runs after "main", before the game starts: the place for what replaces the client's own methods.

-- The client calls this method when it enters the game.
Client.Replace(Client.Vorn.Fsm.FsmGame, "RegisterModules", function(self)
  print("The game state registers its modules")
  World.Open()
end)

Client.Replace(Client.TestHotFixAvalible, "Test", function(self)
  print("Replacing methods works")
end)
