-- Shipped with the game. The content server has a newer form of it.
return { words = "Hello from the shipped module" }
