-- Takes the place of the shipped module with the first update.
return { words = "Hello from the updated module" }
