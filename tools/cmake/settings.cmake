# How everything is compiled, and the libraries that everything may call.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1")
# The four checks left out double the time to compile; what they find, the address sanitizer finds when it matters.
set(CMAKE_CXX_FLAGS_CHECKED "-O1 -g1 -fsanitize=address,undefined -fno-sanitize=vptr,null,alignment,object-size -fno-sanitize-recover=undefined -fno-omit-frame-pointer -D_GLIBCXX_ASSERTIONS -DDEBUG_CHECKS")
set(CMAKE_EXE_LINKER_FLAGS_CHECKED "-fsanitize=address,undefined")

# Signed overflow wraps and no multiply-add is fused: the simulations give the same numbers in every build.
add_compile_options(-fwrapv -ffp-contract=off -Wall -Wextra)

# The stacks of errors name their functions.
set(CMAKE_ENABLE_EXPORTS ON)

find_program(CCACHE ccache)
if(CCACHE)
  # The sloppiness lets ccache cache what uses a precompiled header; relative paths let checkouts share the cache. It must
  # not include the times of included files, or a file that changes while it is compiled leaves a wrong object there.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_DEPEND=1
    CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
find_package(Protobuf REQUIRED)
pkg_check_modules(LIBRARIES REQUIRED IMPORTED_TARGET
  lua5.4-c++ RapidJSON pugixml libzip zlib nettle libcurl libpcre2-8 libpng sndfile)

# FreeType's headers lie in a folder of their own, which only the readers of fonts need.
pkg_check_modules(FREETYPE REQUIRED IMPORTED_TARGET freetype2)
set_source_files_properties(${CMAKE_SOURCE_DIR}/src/engine/text/TrueTypeFont.cpp
  ${CMAKE_SOURCE_DIR}/src/desktop/drawing/GlyphSheet.cpp
  PROPERTIES INCLUDE_DIRECTORIES "${FREETYPE_INCLUDE_DIRS}")

# Only desktop/ and the folders after it link the window's libraries.
pkg_check_modules(DESKTOP REQUIRED sdl2 glesv2)

# LPeg's own pkg-config entry would also link the C build of Lua, whose errors skip C++ destructors. It pushes the texts
# of nested captures without making room for them, so it gets a function that does (engine/script/PatternModule.cpp).
find_library(LPEG_ARCHIVE liblua5.4-lpeg.a REQUIRED)
set(LPEG ${CMAKE_BINARY_DIR}/generated/liblpeg.a)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/generated)
execute_process(COMMAND ${CMAKE_OBJCOPY} --redefine-sym lua_pushlstring=PushCapturedText ${LPEG_ARCHIVE} ${LPEG}
  COMMAND_ERROR_IS_FATAL ANY)

add_library(dependencies INTERFACE)
target_link_libraries(dependencies INTERFACE
  PkgConfig::LIBRARIES $<LINK_ONLY:PkgConfig::FREETYPE> ${LPEG} protobuf::libprotobuf Threads::Threads)
