import socket
import threading


class Server:
    """Listens on a free port. `talk(connection)` of the derived class serves one connection, on a thread of its own."""

    def __init__(self):
        self.story = []  # what has come, for the test to compare
        self.faults = []
        self.listener = socket.create_server(("127.0.0.1", 0))
        self.port = self.listener.getsockname()[1]
        threading.Thread(target=self.accept, daemon=True).start()

    def accept(self):
        while True:
            connection, _ = self.listener.accept()
            threading.Thread(target=self.serve, args=(connection,), daemon=True).start()

    def serve(self, connection):
        with connection:
            try:
                self.talk(connection)
            except (EOFError, ConnectionError):
                pass
            except Exception as fault:  # the test shows it
                self.faults.append(repr(fault))
