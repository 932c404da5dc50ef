-- Opens a room on the frame server at PORT, and plays the sample stage in it.
require("Fight").PlayRoom("127.0.0.1", PORT, 0, 5, function(isWon)
  print(isWon and "won" or "lost")
  Engine.Application.Quit()
end)
