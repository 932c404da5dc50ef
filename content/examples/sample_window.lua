-- Opens a window and counts the taps on its button. The module is content/resources/Lua/SampleWindow.lua.
--
--   ./run --offline --script content/examples/sample_window.lua
require("SampleWindow").Open()
