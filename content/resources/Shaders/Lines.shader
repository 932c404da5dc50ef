# Lines in the colour of their ends.
queue 3000
pass Default
