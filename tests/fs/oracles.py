"""Outside tools that the file tests compare against.

zip ARCHIVE FILE    packs FILE as "stored.bin" and "dir/packed.bin", and with a wrong packed size as "cut.bin" and,
                    stored, "torn.bin"
cpp FILE            prints the C preprocessor's output for FILE
"""

import struct
import subprocess
import sys
import zipfile
from pathlib import Path


def make_zip(archive, source):
    with zipfile.ZipFile(archive, "w") as out:
        out.write(source, "stored.bin", zipfile.ZIP_STORED)
        out.write(source, "dir/packed.bin", zipfile.ZIP_DEFLATED)
        out.write(source, "torn.bin", zipfile.ZIP_STORED)
        out.write(source, "cut.bin", zipfile.ZIP_DEFLATED)

    # Their directory records, whose names are the last ones, claim only half of the packed bytes.
    data = bytearray(Path(archive).read_bytes())
    for name in ("torn.bin", "cut.bin"):
        place = data.rfind(name.encode()) - 46 + 20
        (packed_size,) = struct.unpack_from("<I", data, place)
        struct.pack_into("<I", data, place, packed_size // 2)
    Path(archive).write_bytes(data)


def preprocess(source):
    text = subprocess.run(["cpp", "-P", "-undef", source], check=True, capture_output=True, text=True).stdout
    print("\n".join(line for line in text.splitlines() if line.strip()))


if __name__ == "__main__":
    {"zip": make_zip, "cpp": preprocess}[sys.argv[1]](*sys.argv[2:])
