# Everything here comes from Debian's packages, which tools/packages.txt lists.
find_package(Threads REQUIRED)
find_package(PkgConfig REQUIRED)
find_package(fmt REQUIRED)
find_package(glm REQUIRED)
find_package(nlohmann_json REQUIRED)
find_package(Boost REQUIRED CONFIG)
find_package(OpenSSL REQUIRED)
find_package(Protobuf REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)

foreach(package sdl2 epoxy freetype2 libpng bullet bullet-float64 openal vorbisfile libcurl libzip luajit pugixml)
    pkg_check_modules(${package} REQUIRED IMPORTED_TARGET ${package})
endforeach()

# Not through their pkg-config files, which would bring a second Lua along.
find_library(LUA_SOCKET lua5.1-socket REQUIRED)
find_library(LUA_MIME lua5.1-mime REQUIRED)

# The typeface that is built into the program.
find_file(TARN_FONT_FILE wqy-microhei.ttc PATHS ${CMAKE_SYSTEM_PREFIX_PATH} PATH_SUFFIXES share/fonts/truetype/wqy REQUIRED)
