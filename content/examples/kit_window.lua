-- Opens a screen of the older widget kit with two lists of 1,000 rows. The module is content/resources/Lua/KitWindow.lua.
--
--   ./run --offline --script content/examples/kit_window.lua
require("KitWindow").Open()
