#!/bin/sh
# Shows a directory in the file manager. DirectoryUtil passes its absolute path. With the slash, no file is opened that a
# script has put into the directory's place meanwhile.
exec xdg-open "$1/"
