#!/bin/sh
# Shows a directory in the file manager. DirectoryUtil passes its absolute path.
exec xdg-open "$1"
