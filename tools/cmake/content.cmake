# Publishes the sample's content packages whenever they or the code that writes them change: content/packages is
# shipped with the game and served, content/updates lies over it on the server alone. Git ignores what comes out.
function(add_sample_content)
  if(NOT TARGET pack)
    return()
  endif()
  set(content ${CMAKE_SOURCE_DIR}/content)
  set(shipped ${content}/streaming/AssetSvr/Android)
  set(served ${CMAKE_SOURCE_DIR}/server/http/content)
  set(urls http://127.0.0.1:27500/content http://127.0.0.1:27501/content)

  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${content}/packages/* ${content}/updates/* ${content}/fight/*)
  # The code that decides what the packages look like. Depending on the program itself would publish all anew after each
  # change in the engine.
  file(GLOB_RECURSE writers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/app/pack/* ${CMAKE_SOURCE_DIR}/src/assets/publish/*
    ${CMAKE_SOURCE_DIR}/src/core/cipher/* ${CMAKE_SOURCE_DIR}/src/framework/config/*
    ${CMAKE_SOURCE_DIR}/src/engine/content/Packer.* ${CMAKE_SOURCE_DIR}/src/engine/content/ZipWriter.*)
  # This list changes when a file goes, which no remaining file shows.
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/sample_content.txt CONTENT "${sources}")
  add_custom_command(
    OUTPUT ${shipped}/asset_info_pkg.json ${served}/meta.json
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${shipped} ${served}
    COMMAND pack content --fight ${content}/fight shipped ${shipped} ${urls} ${content}/packages
    COMMAND pack content --fight ${content}/fight server ${served} ${urls} ${content}/packages ${content}/updates
    DEPENDS ${writers} ${sources} ${CMAKE_BINARY_DIR}/sample_content.txt
    COMMENT "Publishing the sample content"
    VERBATIM)
  add_custom_target(sample_content DEPENDS ${shipped}/asset_info_pkg.json ${served}/meta.json)

  # Whatever may start the game or its server.
  get_property(targets DIRECTORY PROPERTY BUILDSYSTEM_TARGETS)
  foreach(target ${targets})
    get_target_property(libraries ${target} LINK_LIBRARIES)
    get_target_property(type ${target} TYPE)
    if(type STREQUAL "EXECUTABLE" AND "server" IN_LIST libraries)
      add_dependencies(${target} sample_content)
    endif()
  endforeach()
  if(TARGET test_app)
    add_dependencies(test_app game)  # some tests start the real program
  endif()
endfunction()

# Writes what scripts can use into content/reference, which Git ignores: a text for Engine.ScriptState.ListMembers, and
# definition files for editors. Any change in src/ makes the program anew, and so the reference.
function(add_script_reference)
  if(NOT TARGET reference)
    return()
  endif()
  set(target ${CMAKE_SOURCE_DIR}/content/reference)
  add_custom_command(
    OUTPUT ${target}/members.txt
    COMMAND reference ${CMAKE_SOURCE_DIR}/src ${target}
    DEPENDS reference
    COMMENT "Writing the reference for scripts"
    VERBATIM)
  add_custom_target(script_reference ALL DEPENDS ${target}/members.txt)
endfunction()
