-- Opens a window with a list of 100,000 rows, a grid, and a slider with an input field and a typewriter. The module is
-- content/resources/Lua/WidgetsWindow.lua.
--
--   ./run --offline --script content/examples/widgets.lua
require("WidgetsWindow").Open()
