-- Opens the window that was generated from content/descriptions/bag_main.xml, and fills its list. The module is
-- content/resources/Lua/BagWindow.lua.
--
--   ./run --offline --script content/examples/generated_window.lua
require("BagWindow").Open()
