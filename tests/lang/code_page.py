"""Prints the code point of each byte from 1 to 255 in the named code page, 0 for an unassigned one."""

import sys

for byte in range(1, 256):
    print(ord(bytes([byte]).decode(sys.argv[1], "ignore") or "\0"))
