-- Writes the templates of the windows that content/descriptions/ describes. From the repository's top folder:
--
--   ./run --offline --script tools/generate-windows.lua
local DESCRIPTIONS = { "bag_main" }

for _, name in ipairs(DESCRIPTIONS) do
  local source = assert(io.open("content/descriptions/" .. name .. ".xml"))
  local window = Xml2UPrefab.XmlDriver.Generate(source:read("a"))
  source:close()

  local target = assert(io.open("content/resources/prefab/ui/ui_window/" .. window.name .. ".template", "w"))
  assert(target:write(Xml2UPrefab.XmlDriver.Write(window)))
  assert(target:close())
  MVUINew.DestroySelf(window)
end
Engine.Application.Quit()
